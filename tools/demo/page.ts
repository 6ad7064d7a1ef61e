/*
 * Runs in the demo's window, where one can greet a name, load and save it, and draw on a canvas.
 * Menu commands arrive from the host by name and pick a function from `commands`; edits, shading
 * and starts are reported back to it.
 */
import { files } from 'tessaly/platform/files.js'
import { host } from 'tessaly/platform/host.js'

const name = document.querySelector<HTMLInputElement>('#name')!
const canvas = document.querySelector('canvas')!
const output = document.querySelector('output')!
const pen = canvas.getContext('2d')!
const filters = [{ name: 'Texts', extensions: ['txt'] }]

/**
 * The keys must match the names that the menu in main.ts sends.
 */
const commands: Record<string, () => void> = {
  greet() {
    const question = { type: 'question', message: `Greet ${name.value}?`, buttons: ['Yes', 'No'] }
    // The answer is used at once, without `await`, unlike those of the file dialogs; 0 is 'Yes'.
    const text = host.call('message-box', question) === 0 ? `Hello ${name.value}!` : 'As you like.'
    pen.font = '32px sans-serif'
    pen.clearRect(0, 0, canvas.width, canvas.height)
    pen.fillText(text, 20, 50)
    output.value = text
  },
  async open() {
    const [path] = await host.request<string[]>('open-dialog', { title: 'Open a name', filters })
    if (path) name.value = files.readText(path)
  },
  async save() {
    const path = await host.request<string | null>('save-dialog', { title: 'Save the name', filters })
    if (path) files.write(path, name.value)
  },
  shade() {
    // `toggle` answers whether the class is there now, so the host gets the new state.
    host.send('shaded', canvas.classList.toggle('shaded'))
  },
}

host.on('command', (command: string) => commands[command]())
document.querySelector<HTMLElement>('#greet')!.onclick = commands.greet
name.oninput = () => host.send('changed')

canvas.onpointerdown = ({ offsetX, offsetY }) => {
  pen.beginPath()
  pen.moveTo(offsetX, offsetY)
}
canvas.onpointermove = ({ buttons, offsetX, offsetY }) => {
  // `buttons` is a sum of flags: 1 is the main button alone.
  if (buttons !== 1) return
  pen.lineTo(offsetX, offsetY)
  pen.stroke()
}

// Without this the browser refuses the drop, and the listener below never runs.
addEventListener('dragover', event => event.preventDefault())
addEventListener('drop', async event => {
  event.preventDefault()
  output.value = await host.pathOf(event.dataTransfer!.files[0])
})

const starts = Number(host.store.get('starts')) + 1
host.store.setNow('starts', String(starts))
host.send('started', starts)
