/*
 * Puts a shell script in the place of each system's dialog program and calls `showSaveDialog`
 * under a pretended platform. The script records its arguments and environment and then ends as
 * the test wishes, which shows how an answer, a cancellation and a failure are told apart.
 * Platform and `PATH` belong to the whole process, so each test must put them back.
 */
import assert from 'node:assert/strict'
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import test from 'node:test'
import { showSaveDialog } from 'tessaly/platform/dialogs.js'
import { temporaryFolder } from '../support/driver.js'

const skip = process.platform === 'win32' && 'its stand-ins are shell scripts'
const folder = path.join(temporaryFolder(), "Zoë's")
mkdirSync(folder)
/**
 * Full of signs that a shell would act on, so it arrives unchanged only if it is passed as data.
 */
const name = `it's "$(id)" & €.mdj`

/** Ends as each system's dialog does when the user cancels. */
const systems = {
  zenity: ['linux', 'exit $ZENITY_CANCEL'],
  kdialog: ['linux', 'exit 1'],
  osascript: ['darwin', 'echo "0:9: execution error: User canceled. (-128)" >&2; exit 1'],
  powershell: ['win32', 'status=$' + '{4##*exit }; exit $' + '{status%%[!0-9]*}'], // as the script in $4 says
}

/** Answers what the user gets from a stand-in that ends so, the path that a box of our own proposed, and what the stand-in saw. */
async function save(program: string, end: string) {
  const bin = path.join(temporaryFolder(), 'bin')
  mkdirSync(bin)
  const seen = `"${bin}/seen"`
  const script = `#!/bin/sh\nprintf '%s\\0' "$@" > ${seen}; /usr/bin/env -0 >> ${seen}\n${end}\n`
  writeFileSync(path.join(bin, program), script, { mode: 0o755 })
  process.env.PATH = bin
  // Stays undefined unless our own box is asked.
  let proposed: string | undefined
  const window: any = {
    options: {},
    whileAsking: (answer: () => unknown) => answer(),
    ask: async ({ value }: { value: string }) => {
      proposed = value
      return { button: 0, value: path.join(folder, 'typed.mdj') }
    },
  }
  const chosen = await showSaveDialog(window, { title: 'Save', defaultPath: path.join(folder, name) })
  return { chosen, proposed, seen: readFileSync(path.join(bin, 'seen'), 'utf8').split('\0') }
}

for (const [program, [platform, cancel]] of Object.entries(systems)) {
  test(`what ${program} answers counts, and when it fails a box of our own comes`, { skip }, async t => {
    t.mock.method(console, 'error', () => {})
    const { PATH } = process.env
    const own = process.platform
    t.after(() => {
      process.env.PATH = PATH
      Object.defineProperty(process, 'platform', { value: own })
    })
    Object.defineProperty(process, 'platform', { value: platform })

    const file = path.join(folder, 'chosen.mdj')
    const { chosen, seen } = await save(program, `echo "${file}"`)
    assert.equal(chosen, file)
    // Entries from the environment lose their `NAME=`, so that they compare like arguments. The
    // name may then appear only alone or as the end of the full path, never inside a longer
    // script.
    const named = seen.filter(value => value.includes(name)).map(value => value.replace(/^[\w-]+=/, ''))
    assert.ok(named.length > 0, 'it proposes the name')
    for (const value of named)
      assert.ok([name, path.join(folder, name)].includes(value), 'and no script has it')
    assert.ok(seen.some(value => value.includes(folder)))

    const cancelled = await save(program, cancel)
    assert.deepEqual([cancelled.chosen, cancelled.proposed], [null, undefined])

    // 127 is a shell's code for a missing command, and 0 without output names no file. `kdialog`
    // is spared `exit 1`, since that is how it reports a cancellation.
    for (const failure of ['exit 127', 'exit 0', ...(program === 'kdialog' ? [] : ['exit 1'])]) {
      const { chosen, proposed } = await save(program, failure)
      assert.deepEqual([chosen, proposed], [path.join(folder, 'typed.mdj'), path.join(folder, name)], failure)
    }
  })
}
