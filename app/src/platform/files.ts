/**
 * The user's files. One name for two doors: the host opens them itself, a window asks the host.
 * Both answer within the same statement and throw an Error with `code` ('ENOENT', …) when they can't.
 */
export interface Files {
  exists(path: string): boolean
  isFolder(path: string): boolean
  /** Names of the entries, sorted. */
  list(folder: string): string[]
  /** What a folder holds, that many levels deep: one question of a window instead of hundreds. */
  tree(folder: string, levels: number): FolderTree
  readText(path: string): string
  readBytes(path: string): Uint8Array
  /** There is never half a file. */
  write(path: string, content: string | Uint8Array): void
  /**
   * Writes many texts below a folder, in a fraction of the time. That suits what can be made again: a crash may leave
   * some of them half.
   */
  writeAll(folder: string, texts: NewFile[]): Promise<void>
  /**
   * Nothing is written over this file any more, whatever name leads there: a request of the command line reads it. Where
   * the request may save, the user's work still is.
   */
  protect(path: string, maySave?: boolean): void
  /** Reads a text that the user works on; `isChanged` knows the file from here on. */
  readDocument(path: string): string
  /** Begins to read a document that is going to be asked for: then its text is there at once. Never fails. */
  readAhead(path: string): Promise<void>
  /** Writes what the user has worked on. A copy that the host keeps for the case of a crash ends with it. */
  writeDocument(path: string, text: string): void
  /**
   * Has the host keep a copy of unsaved work for the case of a crash. Answers where it lies, or null when it is no longer
   * needed. Copies are numbered: the host may already have been told to forget this one.
   */
  keepCopy(text: Blob, number: number): Promise<string | null>
  /** Whether somebody else has written the document since it was read or written here. */
  isChanged(path: string): boolean
  makeFolder(path: string): void
  /** Removes a file or a whole folder; a missing one is no error. */
  remove(path: string): void
  copy(from: string, to: string): void
  move(from: string, to: string): void
  temporaryFolder(): string
  /** Where a file of the program or of the user's folder is loaded from as a module, style sheet or picture. */
  address(path: string): string
  /** The way back, also from a "file://" address; null for an address of anything else. */
  pathOf(address: string): string | null
}

/** A text still to be written; the path leads on from a folder. */
export interface NewFile {
  path: string
  content: string
}

/** Entries by name: folders, the texts of ".json" and ".html" files, and null for everything else. */
export interface FolderTree {
  [name: string]: FolderTree | string | null
}

export { files } from '#platform/files.js'
export {
  basename,
  dirname,
  extname,
  fileUrl,
  fittingName,
  join,
  pathOfUrl,
  resolve,
  sanitizeFileName,
} from './paths.js'
