/** Extensions are folders that people put in their place by hand. */
export function showDialog(): void {
  app.toast.info(
    `Put extensions into ${app.extensionLoader.getUserExtensionPath()} and start the program again.`,
  )
}
