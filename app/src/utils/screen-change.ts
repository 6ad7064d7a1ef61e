/** Calls back whenever the window has come to a screen with larger or smaller pixels. Its size may stay the same. */
export function onScreenChange(listener: () => void): void {
  const screen = matchMedia(`(resolution: ${window.devicePixelRatio}dppx)`)
  const follow = () => {
    onScreenChange(listener)
    listener()
  }
  screen.addEventListener('change', follow, { once: true })
}
