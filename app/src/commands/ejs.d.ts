declare module 'ejs' {
  interface Options {
    /** Where the template lies, for those that include others. */
    filename?: string
    escape?(value: unknown): string
    /** False leaves the lines of the template out of errors, and renders faster. */
    compileDebug?: boolean
  }
  const ejs: {
    /** Reads the templates that others include. */
    fileLoader: (path: string) => string
    render(template: string, data: object, options?: Options): string
    compile(template: string, options?: Options): (data: object) => string
  }
  export default ejs
}
