declare module 'ejs' {
  interface Options {
    /** Where the template lies, for those that include others. */
    filename?: string
    escape?(value: unknown): string
  }
  const ejs: { render(template: string, data: object, options?: Options): string }
  export default ejs
}
