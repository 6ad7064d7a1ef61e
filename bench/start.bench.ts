/**
 * Starting the program, beside a bare window of the same browser. People see their windows, and a seen one takes longer:
 * so they open on a screen, one in memory where there is no other.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readdirSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { drawSVG } from 'tessaly/engine/export/diagram-image.js'
import { ruler } from 'tessaly/main-process/svg-request.js'
import { Pipe } from 'tessaly/platform/pipe.js'
import { findBrowser, findProgram, sandboxFlags } from 'tessaly/platform/system.js'
import { makeLargeClassDiagram } from '../test/support/large-class-diagram.js'
import { loadNotation } from '../test/support/model.js'
import { write } from '../test/support/sheet.js'
import { middle, report } from './measure.js'

const folder = mkdtempSync(path.join(os.tmpdir(), 'tessaly-bench-'))
const screen = process.env.DISPLAY || (await startScreen())
const hidden = !screen
if (screen) process.env.DISPLAY = screen
if (hidden) console.log('  (Without a screen and Xvfb, all windows are hidden: a bare one is quicker then.)')
const env = {
  ...process.env,
  TESSALY_DATA: path.join(folder, 'data'),
  TESSALY_HEADLESS: hidden ? '1' : '',
}

/** Answers its name; undefined where nobody can make one. */
async function startScreen(): Promise<string | undefined> {
  const program = process.platform === 'linux' && findProgram('Xvfb')
  if (!program) return undefined
  const options = ['-displayfd', '1', '-screen', '0', '1600x1200x24', '-nolisten', 'tcp']
  const screen = spawn(program, options, { stdio: ['ignore', 'pipe', 'ignore'] })
  process.once('exit', () => screen.kill())
  screen.unref()
  const [number] = await once(screen.stdout, 'data')
  screen.stdout.destroy()
  return `:${String(number).trim()}`
}

await loadNotation('uml')

/** As the program saves it: with the texts and sizes of all that was drawn. */
function modelWith(columns: number, rows: number): string {
  const file = path.join(folder, `${columns * rows}.mdj`)
  const project = app.repository.readObject(write(...makeLargeClassDiagram(columns, rows)))
  const diagram = project.ownedElements.at(-1)
  diagram.defaultDiagram = true
  drawSVG(diagram, undefined, ruler)
  writeFileSync(file, app.repository.writeObject(project))
  app.repository.clear()
  return file
}
const [empty, classes] = [modelWith(0, 0), modelWith(20, 20)]

interface Running {
  process: ChildProcess
  end(): Promise<unknown>
}

/** The browser alone, until its one empty page answers. */
async function startBare(): Promise<Running> {
  const own = [
    `--user-data-dir=${folder}/bare`,
    '--no-first-run',
    '--app=data:text/html,x',
    ...sandboxFlags(),
  ]
  const pipe = new Pipe(findBrowser()!, hidden ? [...own, '--headless=new'] : own)
  const attached = once(pipe.browser, 'Target.attachedToTarget')
  pipe.browser.tell('Target.setAutoAttach', {
    autoAttach: true,
    waitForDebuggerOnStart: false,
    flatten: true,
  })
  await pipe.session((await attached)[0].sessionId).evaluate('1')
  const end = () => {
    pipe.browser.tell('Browser.close')
    return pipe.ended
  }
  return { process: pipe.process, end }
}

/** The program, until its window is ready for work. */
const startProgram = (file: string) => async (): Promise<Running> => {
  const program = path.join(import.meta.dirname, 'start-program.js')
  const child = spawn(process.execPath, [program, file], { env, stdio: ['ignore', 'pipe', 'inherit'] })
  await once(child.stdout!, 'data')
  const end = () => {
    child.kill()
    return once(child, 'exit')
  }
  return { process: child, end }
}

/** From the command to the next prompt. */
const exportSvg = (file: string) => async (): Promise<Running> => {
  const program = path.join(import.meta.dirname, '../app/bin/tessaly.mjs')
  const values = ['image', file, '-f', 'svg', '-o', path.join(folder, 'image.svg')]
  const child = spawn(process.execPath, [program, ...values], { env, stdio: 'ignore' })
  await once(child, 'exit')
  return { process: child, end: async () => {} }
}

/** In MB, of a process and all below it; the files of a program that several have open count once. Only Linux tells. */
function memoryOf({ pid }: ChildProcess): number {
  const parents = new Map<number, number>()
  for (const name of readdirSync('/proc').filter(each => /^\d+$/.test(each))) {
    try {
      parents.set(Number(name), Number(/\) \S (\d+)/.exec(readFileSync(`/proc/${name}/stat`, 'utf8'))![1]))
    } catch {} // it has just ended
  }
  const below = (id: number): number[] => [
    id,
    ...[...parents].filter(([, parent]) => parent === id).flatMap(([child]) => below(child)),
  ]
  const programs: Record<string, number> = {}
  let own = 0
  for (const id of below(pid!)) {
    const text = readFileSync(`/proc/${id}/smaps_rollup`, 'utf8')
    const size = (name: string) => Number(new RegExp(`^${name}:\\s+(\\d+)`, 'm').exec(text)![1]) / 1024
    const program = readlinkSync(`/proc/${id}/exe`)
    programs[program] = Math.max(programs[program] ?? 0, size('Rss') - size('Anonymous'))
    own += size('Pss_Anon') + size('Pss_Shmem')
  }
  return Object.values(programs).reduce((sum, size) => sum + size, own)
}

const starts = {
  bare: startBare,
  window: startProgram(empty),
  classes: startProgram(classes),
  emptySvg: exportSvg(empty),
  svg: exportSvg(classes),
}
const times: Record<string, number[]> = {}
const memory: Record<string, number[]> = {}

// They take turns, so that a busy machine slows all of them alike. The first round only warms up.
for (let round = 0; round < 8; round++) {
  for (const [name, start] of Object.entries(starts)) {
    const begin = performance.now()
    const running = await start()
    if (round > 0) (times[name] ??= []).push(performance.now() - begin)
    if (round % 4 === 1 && /^(bare|classes)$/.test(name) && process.platform === 'linux') {
      await new Promise(resolve => setTimeout(resolve, 5000)) // until everything has come to rest
      ;(memory[name] ??= []).push(memoryOf(running.process))
    }
    await running.end()
  }
}

const bare = middle(times.bare)
const against = (what: string, name: string, most: number) =>
  report(what, middle(times[name]), 'a bare window', bare, most)
against('a window ready for work', 'window', 1.6)
against('the same with 400 classes', 'classes', 2.2)
against('an SVG of an empty diagram from the terminal', 'emptySvg', 1.75)
against('an SVG of 400 classes from the terminal', 'svg', 1.75)
if (memory.bare)
  report('memory with 400 classes', middle(memory.classes), 'a bare window', middle(memory.bare), 1.3, 'MB')
rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
