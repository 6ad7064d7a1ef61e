/*
 * Tests windows, boxes, menus, store and messages with a small demo in place of the whole program.
 * The shell runs in this process; demo.run works in the page, and demo.frame in the frame around
 * it, which holds the menus and the boxes. While a message box is open the page stands still, so a
 * click that raises one is kept as a promise and awaited after the answer. The tests share one
 * window and must run in order: name.txt is written by one and dropped by another, and the last
 * test closes the window that the others need.
 */
import assert from 'node:assert/strict'
import { once } from 'node:events'
import { readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { setTimeout as sleep } from 'node:timers/promises'
import type { Host } from 'tessaly/platform/host.js'
import { type Driver, drive, eventually, startModule, temporaryFolder } from '../support/driver.js'

declare const host: Host // of the page, in the functions that run there

/**
 * Either false or a text, which the test runner shows as the reason for skipping.
 */
const skip = process.platform === 'win32' && 'its stand-in is a shell script'
const demo = await startModule('tools/demo/main.js')
const { shell } = demo.window
const folder = temporaryFolder()
const textFile = path.join(folder, 'name.txt')
const output = () => demo.run(() => document.querySelector('output')!.value)

/**
 * Needs exactly one open window before the call. A Set keeps the order of insertion, so the new
 * window is at index 1.
 */
async function openSecond(): Promise<Driver> {
  await demo.menu('File', 'New Window')
  await eventually(() => assert.equal(shell.windows.size, 2))
  return drive([...shell.windows][1])
}

async function pressQuickly(...keys: string[]): Promise<void> {
  for (const key of keys) await demo.frame.key(key)
}

test('the others stay when somebody closes a window before it is there', async () => {
  await demo.menu('File', 'New Window')
  // Waits for the frame alone and not for its page, so that the close arrives in the middle of the
  // start.
  await eventually(() => assert.ok([...shell.windows][1]?.frame))
  const [, second] = shell.windows
  second.frame.tell('Page.close')
  await eventually(() => assert.equal(shell.windows.size, 1))
  assert.equal(await demo.run(() => document.readyState), 'complete')
})

test('a blocked page has the answer of its message box in the next statement', async () => {
  // Enter takes Yes and Escape takes No. Clicks beside the box or on its text must not take the
  // focus from Yes. Tab moves on to No, and Shift+Tab moves back to Yes, while Shift by itself
  // does nothing.
  const ways: [() => Promise<void>, string][] = [
    [() => demo.answer('Yes'), 'Hello World!'],
    [() => demo.answer('No'), 'As you like.'],
    [() => demo.frame.key('Enter'), 'Hello World!'],
    [() => demo.frame.key('Escape'), 'As you like.'],
    [() => demo.frame.click({ x: 5, y: 5 }).then(() => demo.frame.key('Enter')), 'Hello World!'],
    [() => demo.frame.click('dialog p').then(() => demo.frame.key('Enter')), 'Hello World!'],
    [() => pressQuickly('Tab', 'Enter'), 'As you like.'],
    [() => pressQuickly('Tab', 'Shift', 'Shift+Tab', 'Enter'), 'Hello World!'],
  ]
  for (const [press, text] of ways) {
    const clicked = demo.click('#greet') // ends when the page is free again
    await demo.frame.until(() => document.querySelector('dialog:modal'))
    // The next test shows that a key 300 ms after the last one is swallowed; 600 ms are enough.
    await sleep(600) // before, keys belong to what was typed last
    await press()
    await clicked
    assert.equal(await output(), text)
  }
})

test('who types on while a question comes up answers nothing', async () => {
  const clicked = demo.click('#greet')
  await demo.frame.until(() => document.querySelector('dialog:modal'))
  const taken = await demo.frame.run(() => {
    const box = document.querySelector('dialog')!
    const start = performance.now()
    const press = (later: number) => {
      const event = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
      // The timeStamp of an event can't be assigned, so an own property covers it. This way the
      // test sets the times itself and doesn't depend on the speed of the machine.
      Object.defineProperty(event, 'timeStamp', { value: start + later })
      // dispatchEvent answers false when a listener has prevented the default, which here means
      // that the key was swallowed.
      return box.dispatchEvent(event)
    }
    press(0) // on a busy machine the box has been there for long
    // The first of these comes 300 ms after the press at 0 and is refused, the second 600 ms after
    // that and is let through.
    return [press(300), press(900)]
  })
  assert.deepEqual(taken, [false, true])
  // The key that was let through came from a script and so has no default action. The box is still
  // open and needs a real answer.
  await demo.answer('No')
  await clicked
})

test('files are chosen in a box of our own where the system has none', async () => {
  await demo.menu('File', 'Save As...')
  // The folder "missing" doesn't exist, so nothing can be saved there. The box must be there for a
  // second answer, while the project's page has lost nothing.
  await demo.answer('Save', path.join(folder, 'missing/name'))
  await demo.answer('Save', path.join(folder, 'name')) // the filter adds the ending
  await eventually(() => assert.equal(readFileSync(textFile, 'utf8'), 'World'))

  // The last letter takes two bytes in UTF-8, so a wrong encoding would show.
  writeFileSync(textFile, 'Zoë')
  await demo.menu('File', 'Open...')
  await demo.answer('Open', textFile)
  await demo.until(() => document.querySelector<HTMLInputElement>('#name')!.value === 'Zoë')
})

test('menus work by key and show the states of their items', async () => {
  // Reads the first span, which has the label alone. The text of the whole item can have more,
  // such as the arrow in "Outer▸" below.
  const focused = () => demo.frame.run(() => document.activeElement?.querySelector('span')?.textContent)
  const shaded = () => demo.frame.run(() => document.querySelector('[role=menuitemcheckbox]')?.ariaChecked)

  await demo.key('Control++') // left alone by the page, so the menu's accelerator acts
  await demo.until(() => document.querySelector('.shaded'))
  await demo.key('Alt')
  await eventually(async () =>
    assert.equal(await demo.frame.run(() => document.activeElement?.textContent), 'File'),
  )
  // Right goes from File to the next menu, and down opens it at its first item.
  await demo.frame.key('ArrowRight')
  await demo.frame.key('ArrowDown')
  await eventually(async () => assert.equal(await focused(), 'Shaded'))
  assert.equal(await shaded(), 'true')
  // A menu can open below a pointer that rests. The browser then reports that the pointer has
  // entered an item, though nobody moved it, and this must not take the focus from the keys.
  const comeUpBelowPointer = () =>
    document.querySelector('menu button:last-child')!.dispatchEvent(new PointerEvent('pointerenter'))
  await demo.frame.run(comeUpBelowPointer)
  assert.equal(await focused(), 'Shaded')
  // Down goes to More and right into its submenu, left comes back to More, and up returns to
  // Shaded, which Enter then switches off.
  await demo.frame.key('ArrowDown')
  await demo.frame.key('ArrowRight')
  assert.equal(await focused(), 'Developer Tools')
  await demo.frame.key('ArrowLeft')
  assert.equal(await focused(), 'More')
  await demo.frame.key('ArrowUp')
  await demo.frame.key('Enter')
  await demo.until(() => !document.querySelector('.shaded'))
  assert.equal(await demo.frame.run(() => document.querySelector('menu')), null)
})

test('a context menu opens where the mouse was pressed', async () => {
  let chosen = ''
  const below = [{ label: 'Inner', click: () => (chosen = 'Inner') }]
  await demo.click({ x: 200, y: 150 }, { button: 'right' })
  // The menu gets no position from the caller, so the press must have been noted before it is
  // opened.
  await demo.settled()
  demo.window.popup([
    { label: 'Off', enabled: false },
    { label: 'Unseen', visible: false },
    { label: 'Outer', submenu: below },
  ])
  await demo.frame.until(() => document.querySelector('menu'))
  const menu = await demo.frame.run(() => {
    const { x, y } = document.querySelector('menu')!.getBoundingClientRect()
    const items = [...document.querySelectorAll('menu button')] as HTMLButtonElement[]
    // The frame counts from the top of the menu bar and the page from below it, so the height of
    // the bar is taken off to compare with the 150 of the click.
    return {
      x,
      y: y - document.querySelector('nav')!.offsetHeight,
      items: items.map(item => [item.textContent, item.disabled]),
    }
  })
  // The invisible item has no button at all, and Inner has none before its menu is opened.
  assert.deepEqual(menu, {
    x: 200,
    y: 150,
    items: [
      ['Off', true],
      ['Outer▸', false],
    ],
  })
  await demo.choose('Outer', 'Inner')
  await eventually(() => assert.equal(chosen, 'Inner'))
})

test('a window works while another one waits, and both share the store', async () => {
  const second = await openSecond()
  const blocked = demo.click('#greet')
  await demo.frame.until(() => document.querySelector('dialog'))
  await second.run(() => host.store.set('colour', 'red'))
  assert.equal(await second.run(() => host.store.get('colour')), 'red')
  await demo.answer('No')
  await blocked
  // The first page stood still while the colour was set, and learns of it only after the answer.
  await demo.until(() => host.store.get('colour') === 'red')

  // Both change one name at the same moment: in the end they agree.
  const change = (colour: string) => host.store.set('colour', colour)
  await Promise.all([demo.run(change, 'green'), second.run(change, 'blue')])
  for (const each of [demo, second]) await each.settled()
  const colours = [demo, second].map(each => each.run(() => host.store.get('colour')))
  // Which of the two colours wins is left open, as it depends on which message comes first.
  assert.equal(await colours[0], await colours[1])
  assert.equal(await second.window.close(), true)
  assert.equal(shell.windows.size, 1)
})

test('messages reach the host in the order of the page, calls among them', async () => {
  const seen: unknown[] = []
  shell.handle('note', (_window, value) => seen.push(value))
  await demo.run(() => {
    // Every tenth message is a call, which waits for its answer, and the others are only sent.
    // Were 9 to overtake what was sent before it, it would come ahead of 0 to 8. The last one, 99,
    // is a call too, so all have arrived when run returns.
    for (let i = 0; i < 100; i++) i % 10 === 9 ? host.call('note', i) : host.send('note', i)
  })
  assert.deepEqual(seen, [...Array(100).keys()])
})

test('a refusal of the host is thrown in the page', async () => {
  shell.handle('refuse', () => Promise.reject(Object.assign(new Error('Not today.'), { code: 'EDAY' })))
  const caught = await demo.run(async () => {
    // The same refusal is met in both ways: request rejects its promise, while call throws at
    // once. The code must come across along with the message.
    const faults = [await host.request('refuse').catch(fault => fault)] as any[]
    try {
      host.call('refuse')
    } catch (fault) {
      faults.push(fault)
    }
    return faults.map(({ message, code }) => `${code} ${message}`)
  })
  assert.deepEqual(caught, ['EDAY Not today.', 'EDAY Not today.'])
})

test('the page copies and pastes texts within one statement', async () => {
  assert.equal(
    await demo.run(() => {
      // No await stands between writing and reading, and the curly quotes show whether other
      // characters than ASCII survive.
      host.clipboard.writeText('copied “text”')
      return host.clipboard.readText()
    }),
    'copied “text”',
  )
})

test('a dropped file tells where it lies', async () => {
  await demo.dropFiles('canvas', textFile)
  await demo.until(file => document.querySelector('output')!.value === file, textFile)
})

test('the page can go nowhere and load nothing from elsewhere', async () => {
  const refuse = async (action: () => unknown) => {
    // Listens before the action, else the event could be missed. Its one argument is the address
    // that was refused.
    const refused = once(demo.window, 'refused')
    await demo.run(action)
    assert.deepEqual(await refused, ['https://example.com/'])
  }
  await refuse(() => void (location.href = 'https://example.com/'))
  await refuse(() => void open('https://example.com/'))
  const loaded = await demo.run(async () => {
    const script = document.createElement('script')
    script.textContent = 'window.inline = true'
    document.body.append(script)
    const answer = await fetch('https://example.com/').then(
      () => 'loaded',
      () => 'refused',
    )
    return [(window as any).inline, answer]
  })
  // The inline script has not run, so its mark is undefined, which arrives here as null.
  assert.deepEqual(loaded, [null, 'refused'])
  assert.equal(shell.windows.size, 1)
  // The page still answers with its text, so it has not been left.
  assert.ok(await output())
})

test("a link that the system takes to our browser goes on to the user's", { skip }, async t => {
  const browser = path.join(folder, 'browser')
  const seen = path.join(folder, 'seen')
  // Stands in for the user's browser and writes each argument that it gets on a line of its own.
  writeFileSync(browser, `#!/bin/sh\nprintf '%s\\n' "$@" >> '${seen}'\n`, { mode: 0o755 })
  const before = process.env.TESSALY_BROWSER
  t.after(() => {
    if (before) process.env.TESSALY_BROWSER = before
    else delete process.env.TESSALY_BROWSER
  })
  process.env.TESSALY_BROWSER = browser
  for (const url of ['chrome://version/', 'https://example.com/?a=$(id)&b#c'])
    await demo.window.frame.browser.send('Target.createTarget', { url })
  // Before the link only options may stand, so the chrome address must not have been passed on.
  // The $(id) has to arrive as it was, which shows that no shell has read it.
  await eventually(() =>
    assert.match(readFileSync(seen, 'utf8'), /^(--.*\n)*https:\/\/example.com\/\?a=\$\(id\)&b#c\n$/),
  )
})

test('a crashed page starts again', async () => {
  const ready = once(demo.window, 'ready')
  demo.window.page.tell('Page.crash')
  await demo.answer('Start Again')
  await ready
  // The field last had the text from the opened file. World is what a new page begins with.
  assert.equal(await demo.run(() => document.querySelector<HTMLInputElement>('#name')!.value), 'World')
})

test('a window with changes asks before it closes', async () => {
  await demo.click('#name')
  await demo.type('!')
  const clickCross = () => demo.window.frame.tell('Page.close')
  await demo.run(() => addEventListener('beforeunload', () => host.store.set('left', 'yes')))
  clickCross()
  await demo.answer('Cancel')
  assert.equal(shell.store.get('left'), null)
  assert.match(await demo.run(() => document.querySelector<HTMLInputElement>('#name')!.value), /!/)
  // This was the only window left, so closing it ends the whole.
  const ended = once(shell, 'all-closed')
  clickCross()
  await demo.answer('Close')
  await ended
  assert.equal(shell.store.get('left'), 'yes')
})
