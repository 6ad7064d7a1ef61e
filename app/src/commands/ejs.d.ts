declare module 'ejs' {
  interface Options {
    /** Where the template lies, for those that include others. */
    filename?: string
    escape?(value: unknown): string
  }
  const ejs: {
    render(template: string, data: object, options?: Options): string
    compile(template: string, options?: Options): (data: object) => string
  }
  export default ejs
}
