/*
 * Drives the tree widget in a real page with mouse and keys, and compares its visible rows and its
 * callbacks with what is expected. The tree and the log of its callbacks are kept as globals of
 * the page, where later calls find them. The tests must run in order, because each goes on with
 * the tree as the one before left it: the item renamed to "AD" is carried under that name later.
 */
import assert from 'node:assert/strict'
import { before, test } from 'node:test'
import { eventually } from '../../support/driver.js'
import { openStage } from '../../support/open-stage.js'

const page = await openStage()

// A tree of letters: "a" holds "aa" to "ae", and so on, four levels deep.
before(() =>
  page.run(async () => {
    // The function runs inside the page, so the module has to be imported there and not at the
    // top.
    const { Tree } = await import('tessaly/ui/widgets/tree.js')
    // An identifier spells the path to its item, so "aaaa" with its four letters is a leaf.
    const item = (id: string) => ({ id, text: id, icon: '', hasChildren: id.length < 4 })
    const element = document.createElement('div')
    element.style.height = '240px'
    document.body.append(element)
    const heard: string[] = []
    const tree = new Tree(element, {
      label: 'Letters',
      children: id => (id === null ? ['a', 'b'] : [...'abcde'].map(letter => id + letter)).map(item),
      selected: id => heard.push(id),
      activated: id => heard.push(`open ${id}`),
      // Nothing may go on to "b", nor an item on to itself or anything below it: "a" is refused at
      // "ab", as that starts with "a".
      accepts: (source, target) => target !== 'b' && !target.startsWith(source),
      dropped: (source, target) => heard.push(`${source} to ${target}`),
    })
    Object.assign(globalThis, { tree, heard })
  }),
)

declare global {
  var tree: import('tessaly/ui/widgets/tree.js').Tree
  var heard: string[]
}

const rows = async () => (await page.texts('[role="treeitem"]')).join(' ')
/**
 * Reading the log also empties it, so each check sees just what came since the last one.
 */
const heardSince = () => page.run(() => heard.splice(0))
/**
 * Finds a row by its exact text, not its identifier, and gives its middle as the point for the
 * mouse. The row has to be in sight, or there is no element to measure.
 */
const rowOf = (id: string) =>
  page.run(id => {
    const row = [...document.querySelectorAll('[role="treeitem"]')].find(each => each.textContent === id)!
    const { x, y, width, height } = row.getBoundingClientRect()
    return { x: x + width / 2, y: y + height / 2 }
  }, id)

test('keys walk through the tree, open and close it', async () => {
  await page.click(await rowOf('a'))
  // Each step is a key, the rows after it and what the callbacks said. An arrow to the right first
  // opens "a" without choosing anything, then goes to its first child; to the left it goes from
  // "ae" to the parent, and closes that when it is already there.
  const steps: [string, string, string][] = [
    ['ArrowRight', 'a aa ab ac ad ae b', ''],
    ['ArrowRight', 'a aa ab ac ad ae b', 'aa'],
    ['End', 'a aa ab ac ad ae b', 'b'],
    ['ArrowUp', 'a aa ab ac ad ae b', 'ae'],
    ['ArrowLeft', 'a aa ab ac ad ae b', 'a'],
    ['b', 'a aa ab ac ad ae b', 'b'],
    ['Enter', 'a aa ab ac ad ae b', 'open b'],
    ['Home', 'a aa ab ac ad ae b', 'a'],
    ['ArrowLeft', 'a b', ''],
  ]
  // Takes the choice made by the click out of the log before the keys are tried.
  assert.deepEqual(await heardSince(), ['a'])
  for (const [key, shown, said] of steps) {
    await page.key(key)
    assert.deepEqual([await rows(), (await heardSince()).join()], [shown, said], key)
  }
})

test('the program changes the tree without a word; items below a closed one come in when it opens', async () => {
  const item = { text: 'new', icon: '', hasChildren: false }
  const shown = await page.run(item => {
    // "ab" stays open within the closed "a", so changes below it must be kept although no row
    // shows them.
    tree.expand('a')
    tree.expand('ab')
    tree.collapse('a')
    tree.insert({ ...item, id: 'n1' }, 'ab', 'abb') // its parent is open but out of sight
    tree.insert({ ...item, id: 'n2' }, 'b', null) // never opened: the tree will ask for its children
    tree.insert({ ...item, id: 'n3', text: 'top' }, null, 'b')
    tree.remove('abc')
    tree.remove('ac')
    tree.update({ ...item, id: 'ad', text: 'AD' })
    tree.select('n1')
    return [tree.has('n1'), tree.has('n2'), tree.selected]
  }, item)
  // "n2" is not known yet because the children of "b" were never asked for.
  assert.deepEqual(shown, [true, false, 'n1'])
  // Choosing "n1" from the program does not open the closed "a" above it.
  assert.equal(await rows(), 'a top b')
  await page.run(() => tree.expand('a'))
  assert.equal(await rows(), 'a aa ab aba new abb abd abe AD ae') // as many as fit
  assert.deepEqual(await page.texts('[aria-selected="true"]'), ['new'])
  // Removing an item takes what lies below it along, and with "n1" the choice goes too.
  await page.run(() => tree.remove('ab'))
  assert.deepEqual(await page.run(() => [tree.has('n1'), tree.selected]), [false, null])
  assert.deepEqual(await heardSince(), [])
})

test('items are dropped only where they are accepted', async () => {
  await page.carry([await rowOf('aa'), await rowOf('AD'), await rowOf('ae')])
  // The way leads over "ae", which would accept, but the release on "b" is what counts.
  await page.carry([await rowOf('aa'), await rowOf('ae'), await rowOf('b')])
  assert.deepEqual(await heardSince(), ['aa to ae'])
})

test('a right press chooses the item before any menu comes up', async () => {
  await page.click(await rowOf('ae'), { button: 'right' })
  assert.deepEqual(await heardSince(), ['ae'])
})

test('of a hundred thousand items only those in sight are rows', async () => {
  await page.run(async () => {
    const { Tree } = await import('tessaly/ui/widgets/tree.js')
    const numbers = (count: number, id: string) =>
      Array.from({ length: count }, (_, number) => `${id}.${number}`)
    // Takes over the element of the first tree. Its items number 1 + 100 + 100 × 1000 = 100,101.
    const big = new Tree(tree.element, {
      label: 'Numbers',
      children: id => {
        const ids = id === null ? ['n'] : numbers(id === 'n' ? 100 : 1000, id)
        return ids.map(id => ({ id, text: id, icon: '', hasChildren: id.split('.').length < 3 }))
      },
    })
    big.expandAll()
    // Lets waiting microtasks run before the tree is scrolled.
    await null
    tree.element.scrollTop = 1_000_000
    big.select('n.70.500')
    big.insert({ id: 'x', text: 'x', icon: '', hasChildren: false }, 'n.50', 'n.50.7')
  })
  // Ten rows filled the 240 pixels before; one more may be cut off at an edge.
  assert.equal(await page.run(() => document.querySelectorAll('[role="treeitem"]').length <= 11), true)
  const belowLast = () =>
    page.run(() => {
      const last = [...document.querySelectorAll('[role="treeitem"]')].at(-1)!
      return tree.element.getBoundingClientRect().bottom - last.getBoundingClientRect().bottom
    })
  await page.run(() => {
    tree.element.style.height = '250px' // no number of whole rows
    // Far beyond the end, so the browser stops at the lowest position there is.
    tree.element.scrollTop = 10_000_000
  })
  // Rows may follow the scrolling a little later, so the distance is measured again until the last
  // row ends at the lower edge, give or take two pixels.
  await eventually(async () => assert.ok(Math.abs(await belowLast()) < 2, `${await belowLast()} pixels`))
})
