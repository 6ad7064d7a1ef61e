/*
 * Checks that file access gives the same results in Node and in a page, and that the page is kept
 * to the folders it was given. Functions such as useFiles are passed to page.run, so they import
 * what they need themselves and get paths as arguments. One temporary folder, served to the page
 * under /user/, holds the files of nearly all the tests. The last test checks that the packages
 * used by the page load and work there.
 */
import assert from 'node:assert/strict'
import { execFileSync } from 'node:child_process'
import { readFileSync, writeFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import path from 'node:path'
import test from 'node:test'
import { files } from 'tessaly/platform/files.js'
import { openPage, temporaryFolder } from '../support/driver.js'

/**
 * False on POSIX systems, so the test runs; on Windows it is the text given as the reason for
 * skipping.
 */
const skip = process.platform === 'win32' && 'needs a POSIX system'
const folder = temporaryFolder()
const page = await openPage(undefined, { routes: { '/user/': folder } })

/** Runs alike in a page and here. */
const useFiles = async (folder: string) => {
  const { files, join } = await import('tessaly/platform/files.js')
  // Turns a failure into its code, a plain value that can leave the page and be compared with
  // Node's.
  const codeOf = (action: () => unknown) => {
    try {
      return action()
    } catch (error) {
      return (error as any).code
    }
  }
  // Space, #, ? and % have meanings in addresses, so a name that is not encoded on its way from
  // the page would reach another file.
  const name = join(folder, 'sub/ü #?%.txt')
  files.makeFolder(join(folder, 'sub'))
  // A leading byte order mark, a NUL, a CRLF and a character beyond 16 bits are what a careless
  // conversion would drop or change.
  files.write(name, '\ufeffZoë\0\r\n€ 𝄞')
  files.copy(join(folder, 'sub'), join(folder, 'copy'))
  files.move(join(folder, 'copy'), join(folder, 'moved'))
  const temporary = files.temporaryFolder()
  const seen = [
    files.readText(join(folder, 'moved/ü #?%.txt')),
    [...files.readBytes(name).subarray(0, 5)],
    files.list(folder),
    [files.exists(name), files.isFolder(name), files.isFolder(temporary), files.exists(join(folder, 'copy'))],
    codeOf(() => files.readText(join(folder, 'missing'))),
    codeOf(() => files.write(join(folder, 'missing/file'), '')),
    codeOf(() => files.list(name)),
  ]
  // The function runs twice on one folder, so the first run must leave it empty for the second to
  // see the same.
  files.remove(join(folder, 'moved'))
  files.remove(join(folder, 'sub'))
  return [...seen, files.list(folder)]
}

test('both doors to the files answer alike', async () => {
  const own = path.join(folder, 'own')
  files.makeFolder(own)
  const answer = await useFiles(own)
  // The copy was moved, so "copy" is missing from the list and its flag is false.
  assert.deepEqual(answer.slice(2, 4), [
    ['moved', 'sub'],
    [true, false, true, false],
  ])
  assert.deepEqual(await page.run(useFiles, own), answer)
})

test('a page on Windows keeps the machine that a path begins with', async () => {
  const joined = await page.run(async () => {
    const { join } = await import('tessaly/platform/files.js')
    // An own property hides the one inherited from the prototype. It must be configurable, or the
    // deletion below could not bring the real platform back.
    Object.defineProperty(navigator, 'platform', { value: 'Win32', configurable: true })
    const path = join('\\\\server\\share', 'a')
    Reflect.deleteProperty(navigator, 'platform')
    return path
  })
  assert.equal(joined, '//server/share/a')
})

test('large files arrive whole, whatever they hold', async () => {
  const text = path.join(folder, 'large.txt')
  const bytes = path.join(folder, 'large.bin')
  // Ten bytes repeated a million times after a single one make 10,000,001 bytes, so the characters
  // do not line up with round block sizes.
  writeFileSync(text, `x${'\ufeff€𝄞'.repeat(1_000_000)}`)
  // Each part begins like a text in another encoding.
  const content = Buffer.alloc(9 << 20, Buffer.from(Uint8Array.from({ length: 256 }, (_, at) => at)))
  // The content is 9 MiB long, so the marks at 0, 4 and 8 MiB begin two parts of 4 MiB and a last
  // one of 1 MiB.
  for (const part of [0, 4 << 20, 8 << 20]) content.set([0xff, 0xfe], part)
  writeFileSync(bytes, content)

  await page.run(
    async (text, bytes) => {
      const { files } = await import('tessaly/platform/files.js')
      files.write(`${text}.copy`, files.readText(text))
      files.write(`${bytes}.copy`, files.readBytes(bytes))
    },
    text,
    bytes,
  )
  for (const name of [text, bytes]) assert.ok(readFileSync(name).equals(readFileSync(`${name}.copy`)), name)
})

test('a window whose disk is slow keeps no other one waiting', { skip }, async () => {
  const slow = path.join(folder, 'slow')
  execFileSync('mkfifo', [slow]) // takes nothing until somebody reads
  const write = async (slow: string) =>
    (await import('tessaly/platform/files.js')).files.write(slow, 'at last')
  // Not awaited here: the write cannot finish before the pipe is read below, and waiting now would
  // hang the test.
  const written = page.run(write, slow)
  const other = await openPage()
  assert.equal(
    await other.run(async slow => (await import('tessaly/platform/files.js')).files.exists(slow), slow),
    true,
  )
  // Opening the pipe for reading releases the first page's write, so this must come after the
  // other page has answered.
  assert.equal(await readFile(slow, 'utf8'), 'at last')
  await written
})

test('pages load modules from the folders that the program names, and from no others', async () => {
  // The space and the # in the name check that files.address encodes it for import.
  writeFileSync(path.join(folder, 'ext #1.js'), 'export const answer = 42')
  const load = async (file: string) => {
    const { files } = await import('tessaly/platform/files.js')
    return (await import(files.address(file))).answer
  }
  assert.equal(await page.run(load, path.join(folder, 'ext #1.js')), 42)
  await assert.rejects(page.run(load, '/etc/passwd'), /loads nothing from/)
  // Goes round files.address with a bare request; the encoded slashes would lead out of the folder
  // if they were decoded and followed.
  assert.equal(await page.run(async () => (await fetch('/user/..%2f..%2fetc/passwd')).status), 404)
})

test('the packages of the page work there', async () => {
  const results = await page.run(async () => {
    // Ten modules are loaded but eight are named: for the last two, loading without an error is
    // the whole check.
    const [pdf, dagre, peggy, mustache, ejs, markdown, semver, codemirror] = await Promise.all([
      import('pdfkit'),
      import('@dagrejs/dagre'),
      import('peggy'),
      import('mustache'),
      import('ejs' as string),
      import('markdown-it'),
      import('semver'),
      import('codemirror'),
      import('svg-to-pdfkit' as string),
      import('vanilla-colorful/hex-alpha-color-picker.js' as string),
    ])
    // With null as its font, PDFKit does not load its standard font at the start.
    const document = new pdf.default({ compress: false, font: null as any })
    return [
      typeof document.addPage,
      typeof dagre.layout,
      peggy.default.generate('start = "a"+').parse('aa').length,
      mustache.default.render('{{a}}', { a: '<' }),
      ejs.default.render('<%= 1 + 1 %>'),
      new markdown.default({ html: false }).render('*a*'),
      semver.default.gt('1.10.0', '1.9.0'),
      typeof codemirror.EditorView,
    ]
  })
  // 1.10.0 counts as greater than 1.9.0, which a comparison as text would deny.
  assert.deepEqual(results, ['function', 'function', 2, '&lt;', '2', '<p><em>a</em></p>\n', true, 'function'])
})
