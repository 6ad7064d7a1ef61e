import { Deferred } from '../core/deferred.js'
import { extname, files } from '../platform/files.js'
import { make } from './dom.js'

/** Brings style sheets into the page, the theme's among them. */
export class StylesheetManager {
  addEmbeddedStyleSheet(css: string): HTMLStyleElement {
    const style = make('style', '', css)
    document.head.append(style)
    return style
  }

  /** Succeeds with the link once the sheet is in force. */
  addLinkedStyleSheet(url: string): Deferred<[HTMLLinkElement]> {
    const link = appendLink(url)
    return new Deferred<[HTMLLinkElement]>((succeed, fail) => {
      link.onload = () => succeed(link)
      link.onerror = () => fail()
    })
  }

  /** Fails with the reason when the file can't be read, with the path when it is no style sheet. */
  loadStyleSheet(filePath: string): Deferred<[HTMLLinkElement]> {
    return new Deferred<[HTMLLinkElement]>((succeed, fail) => {
      const add = (address: string) => {
        if (extname(filePath) === '.css') this.addLinkedStyleSheet(address).done(succeed).fail(fail)
        else fail(filePath)
      }
      readableAddress(filePath).then(add, fail)
    })
  }

  /** The old theme stays in force until the new one is there, so that the page is never bare. */
  setThemeCSS(theme: string): void {
    const old = document.getElementById('theme-css') as HTMLLinkElement | null
    const { href } = new URL(`../static/styles/tessaly-${theme}.css`, import.meta.url)
    if (old?.href === href) return
    old?.removeAttribute('id')
    const link = appendLink(href)
    link.id = 'theme-css'
    link.onload = link.onerror = () => old?.remove()
  }
}

/** Looks without holding up the window. */
async function readableAddress(filePath: string): Promise<string> {
  const address = files.address(filePath)
  const { ok, statusText } = await fetch(address)
  if (!ok) throw new Error(`${filePath}: ${statusText || 'not found'}`)
  return address
}

function appendLink(href: string): HTMLLinkElement {
  const link = Object.assign(make('link'), { rel: 'stylesheet', href })
  document.head.append(link)
  return link
}
