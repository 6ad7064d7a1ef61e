import { format } from 'node:util'

/** Runs the action and answers what it wrote to the error console, one text per call. */
export function errorsOf(action: () => void): string[] {
  const errors: string[] = []
  const { error } = console
  console.error = (...details) => errors.push(format(...details))
  try {
    action()
  } finally {
    console.error = error
  }
  return errors
}
