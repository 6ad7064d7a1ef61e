// npm start            builds what changed and opens the program
// npm start -- x.mdj   hands over arguments
import { spawn } from 'node:child_process'
import path from 'node:path'
import { prepare } from './prepare.mjs'

const root = path.join(import.meta.dirname, '..')

const complaints = await prepare()
if (complaints.length > 0) console.log(`${complaints.slice(0, 5).join('\n')}\n(npm run check shows all)\n`)

const program = path.join(root, 'app/src/main-process/main.js')
const child = spawn(process.execPath, ['--enable-source-maps', program, ...process.argv.slice(2)], {
  stdio: 'inherit',
  cwd: process.env.INIT_CWD, // npm changes to the project's folder; files are named from where the user stands
})
child.on('close', (status, signal) => (process.exitCode = signal ? 1 : status))
