// The few file calls that packages make in a window, led to the window's own door to the files.
import { files } from '#platform/files.js'

export const existsSync = files.exists
export const readFileSync = files.readText
export default { existsSync, readFileSync }
