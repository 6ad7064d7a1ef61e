import assert from 'node:assert/strict'
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { readdirSync, readFileSync, readlinkSync } from 'node:fs'
import path from 'node:path'
import test, { afterEach } from 'node:test'
import { eventually, temporaryFolder } from '../support/driver.js'

const demo = path.join(import.meta.dirname, '../../tools/demo/main.js')
const skip = process.platform === 'linux' ? false : 'looks at processes as Linux shows them'

const hosts: ChildProcess[] = []
const folders: string[] = []
const newFolder = () => {
  folders.push(temporaryFolder())
  return folders.at(-1)!
}

afterEach(async () => {
  for (const host of hosts) host.kill('SIGKILL')
  for (const folder of folders) await eventually(() => assert.deepEqual(browsersOf(folder), [])) // they still write
})

/** Starts the demo in a process of its own, with its data in the folder, and waits until it has printed the text. */
async function start(folder: string, text: RegExp) {
  const env = {
    ...process.env,
    DEMO_REPORTS: '1',
    TESSALY_HEADLESS: '1',
    TESSALY_DATA: folder,
    TMPDIR: folder,
  }
  const host = spawn(process.execPath, [demo], { env })
  hosts.push(host)
  const started = { host, output: '', ended: once(host, 'exit') }
  for (const stream of [host.stdout, host.stderr]) stream.on('data', chunk => (started.output += chunk))
  await eventually(() => assert.match(started.output, text))
  return started
}

const read = (action: () => any) => {
  try {
    return action()
  } catch {
    return '' // the process has just ended
  }
}

const commandOf = (pid: number | string): string => read(() => readFileSync(`/proc/${pid}/cmdline`, 'utf8'))

/** The browser's processes: they name the folder in their command lines. */
const browsersOf = (folder: string) =>
  readdirSync('/proc')
    .filter(pid => /^\d+$/.test(pid) && commandOf(pid).includes(folder))
    .map(Number)

/** What these processes listen or talk to over the network. */
function networkSockets(pids: number[]): string[] {
  const sockets = new Set<string>()
  for (const pid of pids) {
    for (const file of read(() => readdirSync(`/proc/${pid}/fd`))) {
      sockets.add(read(() => readlinkSync(`/proc/${pid}/fd/${file}`)))
    }
  }
  const lines = ['tcp', 'tcp6', 'udp', 'udp6'].flatMap(kind =>
    readFileSync(`/proc/net/${kind}`, 'utf8').split('\n'),
  )
  return lines.filter(line => sockets.has(`socket:[${line.trim().split(/\s+/)[9]}]`))
}

test('host and browser end together, and the store survives them', { skip }, async () => {
  const folder = newFolder()

  const first = await start(folder, /Ready, start 1/)
  assert.deepEqual(networkSockets([first.host.pid!, ...browsersOf(folder)]), [])
  first.host.kill('SIGKILL')
  await eventually(() => assert.deepEqual(browsersOf(folder), []))

  const second = await start(folder, /Ready, start 2/)
  // The others are its helpers, which it replaces. Numbers of processes begin anew at some time: the first may be one.
  const browser = browsersOf(folder).find(pid => !commandOf(pid).includes('--type='))!
  process.kill(browser, 'SIGKILL')
  assert.deepEqual(await second.ended, [1, null])
  assert.match(second.output, /The browser has ended unexpectedly/)

  const third = await start(folder, /Ready, start 3/)
  for (const pid of [third.host.pid!, ...browsersOf(folder)]) process.kill(pid, 'SIGKILL')
  await third.ended
  await start(folder, /Ready, start 4/)
})

test('a second start hands over to the first', { skip }, async () => {
  const folder = newFolder()
  const first = await start(folder, /Ready, start 1/)
  const starts = await Promise.all([start(folder, /runs already/), start(folder, /runs already/)])
  assert.deepEqual(await Promise.all(starts.map(({ ended }) => ended)), [
    [0, null],
    [0, null],
  ])
  await eventually(() => assert.match(first.output, /(Ready.*\s+){3}/))
})
