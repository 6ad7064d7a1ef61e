/*
 * Tries the smaller widgets one by one in a shared page. Each test imports its widget inside the
 * page, puts its own content into the body and lets callbacks push to the page's answers, which
 * are then read from outside and compared in order. Real clicks, drags and keys are sent between
 * these two steps, so focus and the order of events matter.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openStage } from '../../support/open-stage.js'

const page = await openStage()

test('a list follows arrows, page keys and letters, and shows only what is in sight', async () => {
  await page.run(async () => {
    const { List } = await import('tessaly/ui/widgets/list.js')
    document.body.innerHTML = '<div id="list" style="height: 120px"></div>'
    const list = new List<string>(document.querySelector('#list')!, {
      label: 'Names',
      text: name => name,
      selected: name => answers.push(name),
    })
    // The letter repeats every ten names: "a0", "b1", up to "j9", then "a10", and "j999" at the
    // end.
    list.items = Array.from({ length: 1000 }, (_, number) => `${'abcdefghij'[number % 10]}${number}`)
  })
  // Five rows fill the 120 pixels, so the middle of the list lies on the third one, "c2".
  await page.click('#list')
  for (const key of ['ArrowDown', 'PageDown', 'j', 'End', 'Home', 'ArrowUp']) await page.key(key)
  // Page down goes five names on, from "d3" to "i8". The last key, an arrow up at the very first
  // name, changes nothing and gives no answer.
  assert.deepEqual(await page.answers(), ['c2', 'd3', 'i8', 'j9', 'j999', 'a0'])
  assert.equal((await page.texts('[role="option"]')).length, 5)
})

test('a list is put in order by dragging and by keys; a drag is no click', async () => {
  await page.run(async () => {
    const { makeSortable } = await import('tessaly/ui/widgets/sortable.js')
    document.body.innerHTML = `<ul>${[...'abcd'].map(id => `<li id="${id}" tabindex="0">${id}</li>`).join('')}</ul>`
    const list = document.querySelector('ul')!
    // Reports the whole order after each move, as the letters of the items in a row.
    makeSortable(list, () => answers.push(list.textContent))
    list.addEventListener('click', event => answers.push(`click ${(event.target as Element).id}`))
  })
  await page.drag(['#a', '#b', '#c', '#d'])
  await page.drag(['#d', '#b'])
  await page.click('#c')
  // The click before has focused "c", so this key moves it up past "d".
  await page.key('Alt+ArrowUp')
  // The clicks listened for above would show up here if a drag ended in one.
  assert.deepEqual(await page.answers(), ['bcda', 'bdca', 'click c', 'bcda'])
})

test('a part slides shut and open', async () => {
  const states = await page.run(async () => {
    const { slide } = await import('tessaly/ui/widgets/section.js')
    document.body.innerHTML = '<div>Text</div>'
    const part = document.querySelector('div')!
    const states = []
    for (const open of [false, true]) {
      // The state is read after the slide has ended, as hidden is compared at rest and not on the
      // way.
      await slide(part, open)
      states.push(part.hidden)
    }
    return states
  })
  assert.deepEqual(states, [true, false])
})

test('colours of every form become hex digits', async () => {
  // Half of 255 rounds to 128, which is 80 in hex. Texts that are no colour, the empty one among
  // them, give null, while "transparent" is a colour with no opacity.
  const cases: Record<string, string | null> = {
    '#ABC': '#aabbcc',
    '#4f99ff80': '#4f99ff80',
    red: '#ff0000',
    'rgb(79 153 255 / 50%)': '#4f99ff80',
    'hsl(0 100% 50%)': '#ff0000',
    transparent: '#00000000',
    'no colour': null,
    '': null,
  }
  const found = await page.run(async texts => {
    const { toHexColor } = await import('tessaly/ui/widgets/color-text.js')
    return texts.map(toHexColor)
  }, Object.keys(cases))
  assert.deepEqual(found, Object.values(cases))
})

test('a colour box opens its picker, takes a typed colour and can be empty', async () => {
  await page.run(async () => {
    const { ColorBox } = await import('tessaly/ui/widgets/color-picker.js')
    const box = new ColorBox('Fill', color => answers.push(color))
    document.body.replaceChildren(box.element)
    // The box starts without a colour, which gives the null at the head of the answers.
    answers.push(box.color)
  })
  await page.click('.color-button')
  await page.click('.color-text')
  // Selects what the field holds, so that typing replaces it.
  await page.key('Control+a')
  await page.type('rgb(1 2 3)')
  await page.key('Enter')
  // There is a single answer after the null: typing alone reports nothing until Enter.
  assert.deepEqual(await page.answers(), [null, '#010203'])
  assert.equal(await page.run(() => document.querySelector<HTMLElement>('.color-button')!.title), '#010203')
})
