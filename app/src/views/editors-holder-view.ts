/** The column of the style, property and documentation editors. */
export class EditorsHolderView {
  htmlReady(): void {}

  appReady(): void {}

  addEditorView(_section: HTMLElement): void {}
}
