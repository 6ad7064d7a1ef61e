import type { CommandManager } from '../engine/command-manager.js'
import { host } from '../platform/host.js'
import { keyName } from '../platform/keys.js'
import { isTextFocused } from '../platform/typing.js'
import { displayText, isEditKey } from './key-descriptors.js'

/** Answers true when it has handled the key. */
export type KeydownHook = (event: KeyboardEvent) => boolean | undefined

/** Binds keys ("ctrl-shift-s") to commands; a later binding of the same keys wins. */
export class KeymapManager {
  /** Commands by key descriptor, in the order in which the keys were first bound. */
  readonly keymap: Record<string, string> = Object.create(null)
  /** Who gets each key before the key map does: the last one first. */
  readonly globalKeydownHooks: KeydownHook[] = []
  commandManager: CommandManager

  add(keys: Record<string, string>): void {
    for (const [descriptor, command] of Object.entries(keys))
      this.keymap[this.normalizeKeyDescriptor(descriptor)] = command
  }

  getKeymap(): Record<string, string> {
    return this.keymap
  }

  /** The key that menus and the palette show for each command: the last one bound to it. */
  getKeystrokes(): Record<string, string> {
    return Object.fromEntries(Object.entries(this.keymap).map(([keys, command]) => [command, keys]))
  }

  addGlobalKeydownHook(hook: KeydownHook): void {
    this.globalKeydownHooks.push(hook)
  }

  removeGlobalKeydownHook(hook: KeydownHook): void {
    const index = this.globalKeydownHooks.indexOf(hook)
    if (index >= 0) this.globalKeydownHooks.splice(index, 1)
  }

  normalizeKeyDescriptor(descriptor: string): string {
    const terms = descriptor.toLowerCase().split('-')
    const take = (modifier: string) => {
      const index = terms.indexOf(modifier)
      return index >= 0 && terms.splice(index, 1).length > 0
    }
    const isMac = isMacOS()
    const cmdctrl = take('cmdctrl')
    const cmd = take('cmd') || (cmdctrl && isMac)
    const ctrl = take('ctrl') || (cmdctrl && !isMac)
    const alt = take('alt')
    const shift = take('shift')
    const key = isMac && terms[0] === 'delete' ? 'backspace' : terms[0]
    return this.buildKeyDescriptor(cmd, ctrl, alt, shift, key)
  }

  buildKeyDescriptor(
    hasCmd: boolean,
    hasCtrl: boolean,
    hasAlt: boolean,
    hasShift: boolean,
    key: string,
  ): string {
    if (!key) {
      console.log('KeymapManager buildKeyDescriptor() - No key provided!')
      return ''
    }
    const modifiers = [hasCmd && 'cmd', hasCtrl && 'ctrl', hasAlt && 'alt', hasShift && 'shift']
    return [...modifiers.filter(Boolean), key].join('-')
  }

  translateKeyboardEvent(event: KeyboardEvent): string {
    return this.buildKeyDescriptor(event.metaKey, event.ctrlKey, event.altKey, event.shiftKey, keyName(event))
  }

  formatKeyDescriptor(descriptor: string): string {
    return displayText(descriptor, isMacOS())
  }

  /** From here on, keys reach commands. */
  setup(): void {
    document.body.addEventListener('keydown', event => this.#onKeydown(event), true)
  }

  #onKeydown(event: KeyboardEvent): void {
    const keys = this.translateKeyboardEvent(event)
    if (isEditKey(keys) && (isTextFocused() || document.querySelector('.modal.instance'))) return
    if (this.globalKeydownHooks.toReversed().some(hook => hook(event) === true)) return
    const command = this.keymap[keys]
    if (!command) return
    event.preventDefault() // first: a key that nobody took runs the menu item that shows it, also after a failure
    event.stopPropagation()
    if (this.commandManager.commands[command]) this.commandManager.execute(command)
    else host.send('command', command) // one of the host's own, or of nobody
  }
}

const isMacOS = () => app.platform === 'darwin'
