import { build } from './build.mjs'
import { ensureBrowser, ensurePackages } from './setup.mjs'

/** Whatever runs the program comes here first. Answers the compiler's complaints. */
export async function prepare() {
  ensurePackages()
  const complaints = await build()
  await ensureBrowser()
  return complaints
}
