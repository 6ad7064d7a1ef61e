import type { Repository } from '../core/project/repository.js'
import type { ProjectManager } from '../engine/project-manager.js'
import { basename } from '../platform/files.js'
import { find } from '../ui/dom.js'

/** Gives the window its title: whether there are unsaved changes, the file and the program. */
export class TitlebarView {
  project: ProjectManager
  repository: Repository
  metadata: { name: string; productName?: string }

  /** Only macOS shows the title in the page, too; the bar is also where the window is dragged. */
  htmlReady(): void {
    if (app.platform === 'darwin') document.body.classList.add('has-titlebar')
    else find(document, '.titlebar .title').remove()
  }

  update(): void {
    const file = this.project.getFilename()
    const { name, productName } = this.metadata
    const title = `${this.repository.isModified() ? '• ' : ''}${file ? `${basename(file)} — ` : ''}${productName ?? name}`
    document.title = title
    const shown = document.querySelector('.titlebar .title')
    if (shown) shown.textContent = title
  }
}
