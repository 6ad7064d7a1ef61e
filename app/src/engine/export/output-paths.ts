// Where requests write a file for each element. The user's "-o" is a template, and what its expressions give comes from
// the project, which may be a stranger's.
import type { Element } from '../../core/element.js'
import { extname, files, join, sanitizeFileName } from '../../platform/files.js'

export type Render = Awaited<ReturnType<typeof loadRenderer>>

export async function loadRenderer() {
  const { default: ejs } = await import('ejs')
  return (template: string, element: Element, options: object) =>
    ejs.render(template, { app, element, sanitizeFileName }, options)
}

/** These signs stand around each name that an expression gives, and around the project's own file. */
const [START, END, OWN] = ['\ue000', '\ue001', '\ue002']

/**
 * Names lead into folders below the one that the template names before its first expression, and hide nothing. Only the
 * project's own file may begin a path as it is. Where the path is a folder, the file gets its usual name there.
 */
export function renderPath(render: Render, template: string, element: Element, usualName: string): string {
  let own = ''
  const nameOf = (value: unknown) => {
    const text = String(value ?? '')
    if (own || !isOwnFile(text)) return guarded(text)
    own = text
    return OWN + guarded(text) + OWN
  }
  const rendered = render(template.replaceAll('<%-', '<%='), element, { escape: nameOf })
  const [folder] = /^.*[\\/]/s.exec(template.split('<%', 1)[0]) ?? ['']
  const path = rendered.startsWith(OWN)
    ? own + unguarded(rendered.split(OWN)[2])
    : folder + unguarded(rendered.replaceAll(OWN, '').slice(folder.length))
  return inFolder(path, usualName)
}

/** "pictures/", or a folder that is there already, gets the file under this name. */
export const inFolder = (path: string, name: string) =>
  /[\\/]$/.test(path) || files.isFolder(path) ? join(path, name) : path

function isOwnFile(text: string): boolean {
  const file: string | null = app.project?.getFilename()
  return Boolean(file) && [file, file!.slice(0, -extname(file!).length)].includes(text)
}

function guarded(text: string): string {
  const names = text.split('/').map(sanitizeFileName).filter(Boolean)
  return (names.length > 0 ? names : ['']).map(name => START + name + END).join('/')
}

const unguarded = (path: string) =>
  path
    .split(/([\\/])/) // keeps what parts the names
    .map(part => {
      const name = part
        .replace(/^\ue000\.+/, '')
        .replaceAll(START, '')
        .replaceAll(END, '')
      return part.startsWith(START) && /^(\.|$)/.test(name) ? `unnamed${name}` : name
    })
    .join('')
