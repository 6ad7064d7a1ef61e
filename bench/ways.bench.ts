/**
 * How well lines, texts and new neighbours find their places, on diagrams by chance.
 *
 *   npm run bench ways                      every kind, with the first seed
 *   npm run bench ways seed=7 count=200     other diagrams, and more of them
 *   npm run bench ways only=class,bpmn      only kinds whose names contain one of the words
 *   npm run bench ways faults=through,shared  lists the faults of these rows, or with "all" each one
 *   npm run bench ways faults=all pictures=/tmp/faults   draws them, too, with the steps that led there
 */
import { fork } from 'node:child_process'
import { mkdirSync, writeFileSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { rows } from './ways-faults.js'
import type { Finding } from './ways-page.js'
import { kindNames } from './ways-sheets.js'

const settings = Object.fromEntries(process.argv.slice(2).map(word => word.split('=')))
const { seed = '1', count = '190', only = '', faults = '', pictures = '' } = settings
const isWanted = (kind: string) => only.split(',').some((word: string) => kind.includes(word))
const sheets = Array.from({ length: Number(count) }, (_, index) => {
  const kind = kindNames[index % kindNames.length]
  return [kind, Math.floor(index / kindNames.length) + 1, Number(seed) * 100_000 + index] as const
}).filter(([kind]) => isWanted(kind))

const workers = Math.min(4, os.availableParallelism(), sheets.length)
const findings = (await Promise.all(Array.from({ length: workers }, (_, worker) => judge(worker)))).flat()
print(findings)
if (faults) list(findings)
process.exit()

/** The same diagrams come out whichever process draws them. */
async function judge(worker: number): Promise<Finding[]> {
  const own = sheets.filter((_, index) => index % workers === worker)
  const child = fork(path.join(import.meta.dirname, 'ways-worker.js'), [
    JSON.stringify(own),
    String(!!pictures),
  ])
  const found: Finding[] = []
  child.on('message', (message: Finding[]) => found.push(...message))
  const code = await new Promise(resolve => child.on('exit', resolve))
  if (code !== 0) throw new Error('A process has ended before its last diagram')
  return found
}

function print(findings: Finding[]): void {
  const steps = [
    ...['drawn', 'moved', 'enlarged', 'renamed', 'aligned', 'inserted'],
    ...['added', 'continued', 'rejoined', 'laid out', 'branched', 'taken back', 'copied'],
  ]
  const line = (title: string, figures: (number | string)[]) =>
    console.log(`  ${title.padEnd(36)}${figures.map(figure => String(figure || '·').padStart(10)).join('')}`)
  console.log(`  ${sheets.length} diagrams, seed ${seed}`)
  line('', [...steps, 'all'])
  const countIn = (found: Finding[]) => [
    ...steps.map(step => found.filter(each => each.step === step).length),
    found.length,
  ]
  for (const [row, title] of Object.entries(rows))
    line(title, countIn(findings.filter(each => each.row === row)))
  line('faults', countIn(findings))
}

function list(findings: Finding[]): void {
  const wanted = faults.split(',')
  if (pictures) mkdirSync(pictures, { recursive: true })
  const counts = new Map<string, number>()
  for (const { row, sheet, text, steps, picture } of findings) {
    if (!wanted.includes('all') && !wanted.includes(row)) continue
    const name = `${row} ${sheet}`.replaceAll(' ', '-')
    const number = (counts.get(name) ?? 0) + 1
    counts.set(name, number)
    console.log(`  ${row.padEnd(8)} ${sheet}, ${text}`)
    if (!picture) continue
    const file = path.join(pictures, `${name}-${number}`)
    writeFileSync(`${file}.png`, Buffer.from(picture.split(',')[1], 'base64'))
    writeFileSync(`${file}.txt`, [...steps!, text].join('\n'))
  }
}
