import { host } from 'tessaly/platform/host.js'
import { finishTyping, holdsTypedText } from 'tessaly/platform/typing.js'

export function init(): void {
  app.commands.register('debug:show-devtools', () =>
    host.send('web-contents:open-dev-tools', { detach: true }),
  )
  app.commands.register('debug:reload', reload)
}

/** Unsaved changes end with the page, so the user is asked first. After saving, the page stays as it is. */
function reload(): void {
  finishTyping()
  const { repository, dialogs, project, commands } = app
  const isUnsaved = repository.isModified() || holdsTypedText()
  const answer = isUnsaved ? dialogs.showSaveConfirmDialog(project.getFilename()) : 'dontsave'
  if (answer === 'save') commands.execute('project:save')
  if (answer === 'dontsave') host.send('web-contents:reload')
}
