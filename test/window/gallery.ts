// node test/window/gallery.js takes pictures of every widget and dialog in both themes, into .build/gallery.
import { mkdirSync } from 'node:fs'
import path from 'node:path'
import { openPage } from '../support/driver.js'

const folder = path.join(import.meta.dirname, '../../.build/gallery')
mkdirSync(folder, { recursive: true })

for (const theme of ['dark', 'light']) {
  const page = await openPage(undefined, { width: 1200, height: 800 })
  const names = await page.run(async theme => {
    const { scenes, showTheme } = await import('/test/support/scenes.js' as string)
    await showTheme(theme)
    return Object.keys(scenes)
  }, theme)
  for (const name of names) {
    await page.run(async name => {
      const { scenes } = await import('/test/support/scenes.js' as string)
      document.querySelector('dialog')?.remove()
      document.body.replaceChildren()
      const showing = scenes[name]()
      if (showing instanceof Promise) await showing // an open dialog can be awaited too, but nobody answers it
    }, name)
    await page.until(() => document.fonts.status === 'loaded')
    await page.screenshot(path.join(folder, `${name}-${theme}.png`))
  }
  if (page.errors.length > 0) console.log(theme, page.errors)
  await page.close()
}
process.exit()
