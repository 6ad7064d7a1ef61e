import { randomUUID } from 'node:crypto'
import { linkSync, rmSync, statSync } from 'node:fs'
import net from 'node:net'
import path from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { socketAddress } from './system.js'

const taken = 'taken'

/** They vanish with their program. To look at one is to connect to it, and whoever ends his half of it ends all. */
const hasPipes = process.platform === 'win32'

/** From here on a fault of the host is logged, and the windows with their unsaved work stay. */
export function surviveFaults(): void {
  process.on('uncaughtException', error => console.error(error))
  // The terminal may be gone: to complain about that there would fail, too, and so on for ever.
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {})
}

/**
 * One running program per user's folder: the first start listens on a socket there, later ones hand over what they
 * were asked to open. Answers true for the first start, false when another one took the message.
 *
 * In a program that is ending, `receive` answers false: the later start waits until that has ended, and is the first then.
 */
export async function firstOrHandOver(
  folder: string,
  message: unknown,
  receive: (message: any) => unknown,
): Promise<boolean> {
  const address = socketAddress(folder)
  for (let attempt = 0; attempt < 50; attempt++) {
    if (await handOver(address, message)) return false
    if (await listen(address, receive)) return true
    await sleep(10 + Math.random() * 20)
  }
  const remedy = hasPipes ? 'end it, perhaps as administrator' : `remove ${address}`
  throw new Error(`Another start neither answers nor ends: ${remedy}`)
}

function handOver(address: string, message: unknown): Promise<boolean> {
  const age = () => (hasPipes ? 0 : statSync(address, { throwIfNoEntry: false })?.mtimeMs)
  const before = age()
  let answer = ''
  return new Promise(resolve => {
    const socket = near(address, name => net.connect(name))
    socket.on('connect', () => socket.write(`${JSON.stringify(message)}\n`)) // the other end closes the line
    socket.on('data', text => (answer += text))
    socket.on('error', ({ code }: NodeJS.ErrnoException) => {
      // A killed program left its socket behind. Another start may have replaced it meanwhile: that one stays.
      if (code === 'ECONNREFUSED' && age() === before) rmSync(address, { force: true })
    })
    socket.on('close', () => resolve(answer === taken)) // without an answer: that program has ended
  })
}

function listen(address: string, receive: (message: any) => unknown): Promise<boolean> {
  const server = net.createServer(socket => {
    let message = ''
    socket.on('error', () => {}) // the other start was stopped
    socket.unref() // an ending program doesn't wait for those that wait for its end
    socket.setEncoding('utf8').on('data', async text => {
      message += text
      if (!message.endsWith('\n')) return
      if ((await receive(JSON.parse(message))) !== false) socket.end(taken)
    })
  })
  if (hasPipes) return listenAt(server, address)
  // Under a private name first: a socket that exists but doesn't answer yet would look left behind.
  const privateName = `${address}.${randomUUID()}`
  return listenAt(server, privateName).then(() => {
    try {
      linkSync(privateName, address) // fails when somebody else was quicker
      return true
    } catch {
      server.close()
      return false
    } finally {
      rmSync(privateName, { force: true })
    }
  })
}

function listenAt(server: net.Server, address: string): Promise<boolean> {
  return new Promise(resolve => {
    server.once('error', () => resolve(false))
    near(address, name => server.unref().listen(name, () => resolve(true)))
  })
}

/** Sockets take only short paths. Seen from its folder, each is short. */
function near<Result>(address: string, use: (name: string) => Result): Result {
  if (hasPipes) return use(address)
  const before = process.cwd()
  process.chdir(path.dirname(address))
  try {
    return use(path.basename(address))
  } finally {
    process.chdir(before)
  }
}
