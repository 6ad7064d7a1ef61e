/*
 * Tests the HTML export in three stages: its filters alone, the command-line program run on a
 * model file, and a click in one of the exported pages. The last test opens the site that the one
 * before it wrote into the temporary folder, so their order matters. The model's names and
 * documentation contain markup on purpose, and the pages are searched for any of it that came
 * through unescaped.
 */
import assert from 'node:assert/strict'
import { spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { filters, generateFilename } from '../../app/extensions/default/html-export/filters.js'
import { openPage, temporaryFolder } from '../support/driver.js'
import '../support/project.js'

test('values are told apart, and texts of the model are never markup', () => {
  const badge = (text: string) => `<span class="label label-info">${text}</span>`
  // An empty text stays empty, whereas undefined, null, false and 0 each get a badge with their
  // name. A font is written as text, and that text is escaped like any other.
  const cases: [value: unknown, html: string][] = [
    [undefined, badge('void')],
    [null, badge('null')],
    [false, badge('false')],
    [0, badge('0')],
    ['', ''],
    [`<b>'"&`, '&lt;b&gt;&#39;&quot;&amp;'],
    [new type.Font('<i>', 12, 0), '&lt;i&gt;;12;0'],
  ]
  for (const [value, html] of cases) assert.equal(filters.toValue(value), html)
  for (const nothing of [undefined, null, ' ']) assert.equal(filters.toType(nothing), badge('none'))
  const named = Object.assign(new type.UMLClass(), { _id: 'a', name: '<b>' })
  assert.match(
    filters.toType(named),
    /^<a href="id-a.html"><span class="node-icon [^"]+"><\/span>&lt;b&gt;<\/a>$/,
  )
})

test('every identifier gives a file name of its own, also where disks ignore capitals', () => {
  // Two of the names differ only in their 301st character, far beyond the 200 that a file name may
  // have after its prefix, so merely cutting them off would make them equal.
  const long = 'é'.repeat(300)
  // The names navigation and diagrams are also pages of the site itself; the prefix id- keeps an
  // element with such an identifier from overwriting them.
  const names = ['a', 'A', '_a', '-', '+', '/', '=', '', '../x', 'navigation', 'diagrams', long, `${long}1`]
  const files = names.map(generateFilename)
  assert.equal(new Set(files.map(each => each.toLowerCase())).size, names.length)
  for (const file of files) assert.match(file, /^id-[\w-]{0,200}$/)
})

const folder = temporaryFolder()
/**
 * The folder's name looks like a template. If it were evaluated anywhere, the site would end up in
 * a1b and the reads below would fail.
 */
const site = path.join(folder, 'a<%= 1 %>b')
const read = (name: string) => readFileSync(path.join(site, name), 'utf8')
const pageOf = (id: string) => `contents/${generateFilename(id)}.html`

/** A class far down, and a diagram whose line leads far to the left of its only class. */
function makeProject(): object {
  const own = (parent: string, _id: string, _type: string, fields: object = {}) => ({
    ...{ _type, _id, _parent: { $ref: parent } },
    ...fields,
  })
  let below = own('p7', 'deep', 'UMLClass', { name: 'Deep' }) as object
  // Wraps from the inside out: p7 holds Deep and belongs to p6, and so on up to p1, which belongs
  // to the project p0. Deep thus lies below seven packages.
  for (let level = 7; level > 0; level--)
    below = own(`p${level - 1}`, `p${level}`, 'UMLPackage', { name: `P${level}`, ownedElements: [below] })
  const place = { left: 500, top: 300, width: 120, height: 60 }
  const view = own('d', 'v', 'UMLClassView', { model: { $ref: 'c' }, ...place })
  // Reaches from 580 to 670 and so shares the strip up to 620 with the view of class c. It stands
  // before that view in ownedViews, which puts c on top there.
  const beneath = { left: 580, top: 305, width: 90, height: 50 }
  const covered = own('d', 'u', 'UMLClassView', { model: { $ref: 'deep' }, ...beneath })
  // Surrounds both classes and comes after them in ownedViews, yet a click on the class inside
  // must lead to the class and not to the frame's package.
  const around = { left: 490, top: 270, width: 200, height: 95 }
  const frame = own('d', 'f', 'UMLUseCaseSubjectView', { model: { $ref: 'p1' }, ...around }) // drawn later
  // Has no model to link to, but stretches the picture: from -300 to the right edge of class c at
  // 620 are 920 units, far more than the page width of 420 in the last test.
  const text = own('d', 't', 'UMLTextView', { text: 'Far out', left: -300, top: 20, width: 80, height: 25 })
  // Lies exactly on class c and comes last, but is invisible, so it must not catch the click.
  const hidden = own('d', 'h', 'UMLClassView', { model: { $ref: 'actor' }, ...place, visible: false })
  const copies = { name: 'copies', type: 'Copy', multiplicity: '1..*' }
  const lend = own('actor', 'lend', 'UMLOperation', {
    parameters: [own('lend', 'q', 'UMLParameter', copies)],
  })
  // The documentation is Markdown: the bold word has to become markup, while the script and the
  // javascript link must not.
  const documentation = '<script>alert(1)</script> [x](javascript:alert(1)) **strong**'
  return {
    ...{ _type: 'Project', _id: 'p0', name: '</title><script>alert(1)</script>' },
    ownedElements: [
      own('p0', 'd', 'UMLClassDiagram', {
        name: 'a<b & c',
        ownedViews: [covered, view, frame, text, hidden],
      }),
      own('p0', 'c', 'UMLClass', { name: '<img src=x onerror=alert(1)>', documentation }),
      own('p0', 'actor', 'UMLActor', {
        ...{ name: 'Reader', attributes: [own('actor', 'a', 'UMLAttribute', copies)], operations: [lend] },
      }),
      below,
    ],
  }
}

test('a project becomes pages whose links all lead somewhere', () => {
  writeFileSync(path.join(folder, 'model.mdj'), JSON.stringify(makeProject()))
  const program = path.resolve('app/bin/tessaly.mjs')
  const env = { ...process.env, TESSALY_DATA: path.join(folder, 'data') }
  const run = (output: string) =>
    spawnSync(process.execPath, [program, 'html', 'model.mdj', '-o', output], {
      ...{ cwd: folder, env, encoding: 'utf8' },
    })
  const { stdout, status } = run('a<%= 1 %>b')
  assert.deepEqual([stdout, status], ['[Tessaly] HTML docs were exported on a<%= 1 %>b\n', 0])

  for (const name of [
    'index.html',
    ...readdirSync(path.join(site, 'contents')).map(each => `contents/${each}`),
  ]) {
    const page = read(name)
    assert.doesNotMatch(page, /<script>|<img src=x|href="javascript/i)
    // Each target is looked up as a file relative to the folder of its page, so a link to another
    // site would fail here too.
    for (const [, target] of page.matchAll(/ (?:href|src)="([^"]+)"/g))
      assert.ok(existsSync(path.join(site, path.dirname(name), target)), `${name}: ${target}`)
  }
  for (const name of ['navigation.html', 'diagrams.html', 'element_index.html'])
    assert.match(read(`contents/${name}`), />a&lt;b &amp; c</)
  assert.match(read(pageOf('d')), /<title>a&lt;b &amp; c<\/title>.*<h1>a&lt;b &amp; c<\/h1>/s)
  assert.match(read(pageOf('c')), /<strong>strong<\/strong>/)
  assert.match(read(pageOf('actor')), /Copy \[1\.\.\*\].*copies: Copy\[1\.\.\*\]/s)
  assert.match(read(pageOf('lend')), /Copy \[1\.\.\*\]/)
  const index = read('contents/element_index.html')
  // The index is sorted by type and counts the elements of each; the two classes are c and Deep.
  assert.ok(index.indexOf('UMLActor (1)') < index.indexOf('UMLClass (2)'))
  assert.match(index, />Deep</)
  assert.ok(existsSync(path.join(site, pageOf('deep'))))
  assert.match(read('contents/navigation.html'), />P7</)
  // The navigation goes down to the seventh package and leaves out the class in it, which is still
  // reached through the index and has its own page.
  assert.doesNotMatch(read('contents/navigation.html'), />Deep</)

  // The output is an existing file, the model itself; the program must name it in an error and end
  // with status 1.
  const refused = run('model.mdj')
  assert.match(refused.stdout, /^\[Error\] .*model\.mdj.*\n$/)
  assert.equal(refused.status, 1)
})

test('a click on a class in a picture leads to its page, also where the picture is small', async () => {
  const address = `/site/${pageOf('d')}`
  const page = await openPage(address, { width: 420, height: 700, routes: { '/site/': site } })
  const middle = await page.run(() => {
    // The title carries the href of what was hit back to the test, which waits for it; a hit on
    // something without a link leaves it empty.
    const led = ({ target }: Event) => (document.title = (target as HTMLElement).getAttribute('href') ?? '')
    addEventListener('click', led, true) // the page itself stays
    const image = document.querySelector<HTMLImageElement>('img.diagram')!
    const { right, bottom, width } = image.getBoundingClientRect()
    // The distances 70 and 40 are in units of the full picture. Shown at half its width, the scale
    // is 0.5 and the click goes 35 and 20 pixels from the corner.
    const scale = width / Number(image.getAttribute('width'))
    return { x: right - 70 * scale, y: bottom - 40 * scale } // the class stands in the lower right corner
  })
  await page.click(middle)
  await page.until(() => document.title === 'id-c.html')
  assert.equal(await page.run(() => document.querySelector<HTMLElement>('.full-size')!.hidden), false)
})
