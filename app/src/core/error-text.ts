/** What an error says. Refusals are thrown as plain texts. */
export const textOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))
