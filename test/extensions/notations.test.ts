/*
 * Compares what the extensions declare in their JSON files with what the running program knows.
 * The files are read here, while the comparison runs inside the program's page, where app and type
 * exist; the declarations travel there as arguments, and a list of what is missing comes back and
 * must be empty. Both tests share the one page that is started at the top.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'
import type { MenuItem } from 'tessaly/ui/menu-helpers.js'
import { startProgram } from '../support/driver.js'

const extensions = path.join(import.meta.dirname, '../../app/extensions')
const files = (readdirSync(extensions, { recursive: true }) as string[]).map(name =>
  name.replaceAll('\\', '/'),
)

/** The files of one kind that the program's own extensions bring. */
const read = (kind: string) =>
  files
    .filter(name => name.endsWith('.json') && name.split('/').at(-2) === kind)
    .map(name => JSON.parse(readFileSync(path.join(extensions, name), 'utf8')))

const page = await startProgram()

const flatten = (items: MenuItem[]): MenuItem[] =>
  items.flatMap(item => [item, ...flatten(item.submenu ?? [])])

test('what toolboxes, menus and keys name is there, in every extension', async () => {
  const tools = read('toolbox').flatMap(groups => groups.flatMap((group: any) => group.items))
  const items = read('menus').flatMap(({ menu }) => flatten(menu ?? []))
  const keys = read('keymaps').flatMap(keymap => Object.values<string>(keymap))
  const missing = await page.run(
    (tools: any[], items: any[], keys: string[]) => {
      // For these three commands it is not enough that the command exists: the id they are to
      // create must be in the table of the factory that belongs to them.
      const { factory, commands, menu } = app
      const creations: Record<string, object> = {
        'factory:create-diagram': factory.diagramFn,
        'factory:create-model': factory.modelFn,
        'factory:create-model-and-view': factory.modelAndViewFn,
      }
      // An item without a command creates a model with its view, and without an argument its own
      // id says which: { id: 'UMLClass' } is looked up in modelAndViewFn.
      const isThere = ({ id, command = 'factory:create-model-and-view', 'command-arg': argument }: any) =>
        command in commands.commands && (!creations[command] || (argument?.id ?? id) in creations[command])

      const stated = new Set<string>()
      // Must be replaced before focus is emitted, as that event makes the program state which menu
      // items are enabled or checked; only the ids are collected.
      menu.updateStates = (...states) => {
        for (const each of states) for (const id of Object.keys(each ?? {})) stated.add(id)
      }
      app.emit('focus')
      // As text, the template can be searched for an id at any depth of submenu.
      const menus = JSON.stringify(menu.template)
      return [
        ...[...tools, ...items.filter(({ command }) => command)].filter(each => !isThere(each)),
        ...keys.filter(command => !(command in commands.commands)),
        ...[...stated].filter(id => !menus.includes(`"id":"${id}"`)),
      ]
    },
    tools,
    items,
    keys,
  )
  assert.deepEqual(missing, [])
  assert.deepEqual(page.errors, [])
})

test('every preference that is offered does something', async () => {
  const unasked = await page.run(() => {
    const { preferences } = app
    const asked = new Set<string>()
    const get = preferences.get
    // Notes the key and passes the call on to the original, so the views still get their real
    // values.
    preferences.get = (key, fallback) => {
      asked.add(key)
      return get.call(preferences, key, fallback)
    }
    // One view of each kind is created just so that its constructor asks for its preferences.
    for (const Kind of Object.values<any>(type)) if (Kind.prototype instanceof type.View) new Kind()
    return preferences
      .getSchemaIds()
      .flatMap(id => Object.entries(preferences.getSchema(id)))
      .flatMap(([key, item]) => (item.type === 'section' || asked.has(key) ? [] : key))
  })
  // Views put the names of theirs together; the rest of the program has them in full.
  const program = path.join(extensions, '../src')
  const sources = (readdirSync(program, { recursive: true }) as string[])
    .filter(name => name.endsWith('.ts'))
    .map(name => readFileSync(path.join(program, name), 'utf8'))
  // A key counts as used only where it stands whole and in single quotes.
  const ignored = unasked.filter(key => !sources.some(text => text.includes(`'${key}'`)))
  assert.deepEqual(ignored, [])
})
