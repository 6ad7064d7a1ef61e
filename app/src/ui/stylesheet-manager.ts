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

  loadStyleSheet(filePath: string): Deferred<[HTMLLinkElement]> {
    try {
      files.readText(filePath)
    } catch (error) {
      return new Deferred<[HTMLLinkElement]>((_, fail) => fail(error))
    }
    if (extname(filePath) !== '.css') return new Deferred<[HTMLLinkElement]>((_, fail) => fail(filePath))
    return this.addLinkedStyleSheet(files.address(filePath))
  }

  /** The old theme stays in force until the new one is there, so that the page is never bare. */
  setThemeCSS(theme: string): void {
    const old = document.getElementById('theme-css')
    old?.removeAttribute('id')
    const link = appendLink(new URL(`../static/styles/tessaly-${theme}.css`, import.meta.url).href)
    link.id = 'theme-css'
    link.onload = link.onerror = () => old?.remove()
  }
}

function appendLink(href: string): HTMLLinkElement {
  const link = Object.assign(make('link'), { rel: 'stylesheet', href })
  document.head.append(link)
  return link
}
