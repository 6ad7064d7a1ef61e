import { readdirSync } from 'node:fs'
import path from 'node:path'

/** Full paths of the files below a folder whose path within it matches; packages and hidden folders are left out. */
export function globSync(root, pattern, below = '') {
  return readdirSync(path.join(root, below), { withFileTypes: true })
    .sort((a, b) => (a.name < b.name ? -1 : 1))
    .flatMap(entry => {
      const name = path.posix.join(below, entry.name)
      if (entry.isDirectory())
        return /^(node_modules|\..*)$/.test(entry.name) ? [] : globSync(root, pattern, name)
      return pattern.test(name) ? [path.join(root, name)] : []
    })
}
