/** The desktop shell: calling and reading, each beside a bare page of the same browser. */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import type { Host } from 'tessaly/platform/host.js'
import { Shell } from 'tessaly/platform/shell.js'
import { openPage } from '../test/support/driver.js'
import { middle, report } from './measure.js'

declare const host: Host // of the page, in the functions that run there

const folder = mkdtempSync(path.join(os.tmpdir(), 'tessaly-bench-'))

const page = await openPage()
const file = path.join(folder, 'large')
// Ten million times the letter "a", the same content as the large blob that the page reads for
// comparison.
writeFileSync(file, Buffer.alloc(10_000_000, 97))
// The handler does no work, so that only the way there and back is measured.
Shell.running!.handle('nothing', () => null)

const calls = await page.run(async file => {
  const { files } = await import('tessaly/platform/files.js')
  const middleTime = (action: () => unknown) => {
    // All actions here must be synchronous, as nothing awaits them. Of 21 sorted times, index 10
    // is the middle; a slow first one merely lands at the end.
    const times = Array.from({ length: 21 }, () => {
      const start = performance.now()
      action()
      return performance.now() - start
    })
    return times.sort((a, b) => a - b)[10]
  }
  /** What a page can do without us: read something that it holds itself. */
  const readOwn = (address: string) => {
    const request = new XMLHttpRequest()
    // The last argument, false, makes the request block, as the calls through the bridge do.
    request.open('GET', address, false)
    request.send()
    return request.responseText
  }
  const small = URL.createObjectURL(new Blob(['null']))
  const large = URL.createObjectURL(new Blob(['a'.repeat(10_000_000)]))
  return {
    call: middleTime(() => host.call('nothing')),
    bareCall: middleTime(() => readOwn(small)),
    text: middleTime(() => files.readText(file)),
    bytes: middleTime(() => files.readBytes(file)),
    bareText: middleTime(() => readOwn(large)),
  }
}, file)
report('a small synchronous call', calls.call, 'the same within a bare page', calls.bareCall)
report('10 MB of text read through the bridge', calls.text, 'the same within a bare page', calls.bareText)
report('10 MB of bytes read through the bridge', calls.bytes, 'the same within a bare page', calls.bareText)

/** When the next message box of the page has been painted. */
const paintOfBox = () =>
  new Promise<number>(resolve => {
    const look = () => {
      // Looks once per frame until a dialog exists. One more frame and a timeout then let the
      // browser paint it. The answer is counted from the epoch, because begin and end may come
      // from pages with different time origins.
      if (!document.querySelector('dialog')) requestAnimationFrame(look)
      else requestAnimationFrame(() => setTimeout(() => resolve(performance.timeOrigin + performance.now())))
    }
    look()
  })

const boxTimes: number[] = []
const bareBoxTimes: number[] = []
Shell.running!.handle('ask', window => window.messageBox({ message: 'Now?' }))
for (let run = 0; run < 9; run++) {
  // The watcher must be running before the question is asked, and in the frame, because the page
  // itself stands still until its box is answered.
  const painted = page.frame.run(paintOfBox)
  // Not awaited here: it ends only after the answer below, so waiting for it now would never
  // finish.
  const asked = page.run(() => {
    const start = performance.timeOrigin + performance.now()
    host.call('ask')
    return start
  })
  const end = await painted
  await page.answer('OK')
  boxTimes.push(end - (await asked))

  // `showModal` does not block, so here the page can watch itself.
  const paintedBare = page.run(paintOfBox)
  const shown = await page.run(() => {
    document.body.appendChild(document.createElement('dialog')).showModal()
    return performance.timeOrigin + performance.now()
  })
  bareBoxTimes.push((await paintedBare) - shown)
  // A box left behind would be found at once by the watcher of the next run.
  await page.run(() => document.querySelector('dialog')!.remove())
}
report(
  'a message box of a blocked page, painted',
  middle(boxTimes),
  'a box of a bare page',
  middle(bareBoxTimes),
)

await page.close()
rmSync(folder, { recursive: true, force: true })
