// Makes the font files in app/resources/fonts anew. Their folders, their "font.json" and their licences stand in
// the repository; run this only to take newer fonts or to cover more characters.
//
//   apt-get install fonts-liberation2 && npm run build && node tools/make-fonts.mjs
//
// The packages hold every weight of every family, so they are installed beside the project and removed again.
import { execFileSync } from 'node:child_process'
import {
  copyFileSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { UNICODE_RANGES } from '../app/src/engine/unicode-blocks.js'

/**
 * Exact versions, so a second run installs the same fonts. The last entry is no font but the tool
 * that cutSubsets loads.
 */
const packages = [
  '@expo-google-fonts/gloria-hallelujah@0.4.1',
  '@expo-google-fonts/inter@0.4.3',
  '@expo-google-fonts/lato@0.4.1',
  '@expo-google-fonts/noto-sans-jp@0.4.3',
  '@expo-google-fonts/noto-sans-kr@0.4.3',
  '@expo-google-fonts/noto-sans-sc@0.4.3',
  '@expo-google-fonts/roboto@0.4.3',
  '@expo-google-fonts/source-code-pro@0.4.1',
  '@expo-google-fonts/source-sans-3@0.4.1',
  'subset-font@2.9.0',
]

/** Folder, package, and per file the package's name of the style. */
const families = [
  ['GloriaHallelujah', 'gloria-hallelujah', { 'GloriaHallelujah-Regular': '400Regular' }],
  ['Inter', 'inter', fourStyles('Inter')],
  ['Lato', 'lato', fourStyles('Lato')],
  ['Roboto', 'roboto', fourStyles('Roboto')],
  [
    'SourceCodePro',
    'source-code-pro',
    { 'SourceCodePro-Regular': '400Regular', 'SourceCodePro-Semibold': '600SemiBold' },
  ],
  [
    'SourceSansPro',
    'source-sans-3',
    {
      'SourceSansPro-Regular': '400Regular',
      'SourceSansPro-It': '400Regular_Italic',
      'SourceSansPro-Semibold': '600SemiBold',
      'SourceSansPro-SemiboldItalic': '600SemiBold_Italic',
    },
  ],
]

/** Unicode blocks by number. Every subset has the ASCII characters too: blanks and digits stand among the others. */
const subsets = {
  KR: [0, 30, 79, 90],
  JP: [0, 75, 76, 77, 82],
  SC: [0, 72, 73, 74, 75, 78, 81, 83, 84, 85, 87, 95, 100, 103],
}

/**
 * These fonts come from the system's package, not from npm. Without it the first copy in
 * copyLiberation throws.
 */
const liberation = '/usr/share/fonts/truetype/liberation2'
const target = path.join(import.meta.dirname, '../app/resources/fonts')
const scratch = mkdtempSync(path.join(os.tmpdir(), 'fonts-'))

try {
  // With a package.json of its own the folder is the root of the install. Otherwise npm may look
  // for one in the folders above and install there.
  writeFileSync(path.join(scratch, 'package.json'), '{"private":true,"type":"module"}')
  execFileSync('npm', ['install', '--no-audit', '--no-fund', ...packages], { cwd: scratch, stdio: 'inherit' })
  for (const [folder, name, files] of families) {
    // For Lato, '700Bold' is copied to Lato/Lato-Bold.ttf: the key gives the new file name, the
    // value the folder in the package.
    for (const [file, style] of Object.entries(files)) copyFileSync(source(name, style), place(folder, file))
    copyFileSync(licence(name), place(folder, 'OFL', 'txt'))
  }
  copyLiberation()
  // The await matters: without it the finally block would delete the packages while the subsets
  // are still being cut from them.
  await cutSubsets()
} finally {
  rmSync(scratch, { recursive: true, force: true })
}

/**
 * The table of families calls this before this line is reached, which works only because function
 * declarations are hoisted.
 */
function fourStyles(family) {
  return {
    [`${family}-Regular`]: '400Regular',
    [`${family}-Italic`]: '400Regular_Italic',
    [`${family}-Bold`]: '700Bold',
    [`${family}-BoldItalic`]: '700Bold_Italic',
  }
}

/**
 * Each style has its own folder in the package. The font's file name isn't known here, so the
 * first .ttf is taken; path.join throws if there is none.
 */
function source(name, style) {
  const folder = path.join(scratch, 'node_modules/@expo-google-fonts', name, style)
  return path.join(
    folder,
    readdirSync(folder).find(file => file.endsWith('.ttf')),
  )
}

function licence(name) {
  return path.join(scratch, 'node_modules/@expo-google-fonts', name, 'LICENSE_FONT')
}

/**
 * Creates the folder on the way, so callers can write to the returned path at once.
 */
function place(folder, file, ending = 'ttf') {
  mkdirSync(path.join(target, folder), { recursive: true })
  return path.join(target, folder, `${file}.${ending}`)
}

function copyLiberation() {
  for (const family of ['LiberationSans', 'LiberationSerif', 'LiberationMono']) {
    // Only the file names are used here; the npm style names mean nothing for these fonts.
    for (const file of Object.keys(fourStyles(family))) {
      copyFileSync(path.join(liberation, `${file}.ttf`), place('Liberation', file))
    }
  }
  const holders = [
    'Digitized data copyright (c) 2010 Google Corporation with Reserved Font Arimo, Tinos and Cousine.',
    'Copyright (c) 2012 Red Hat, Inc. with Reserved Font Name Liberation.',
  ]
  // Takes the licence text from Inter and swaps its first line for the holders above. Without the
  // m flag, ^ matches only at the start of the text, so later lines stay.
  const text = readFileSync(licence('inter'), 'utf8').replace(/^.*\n/, `${holders.join('\n')}\n`)
  writeFileSync(place('Liberation', 'OFL', 'txt'), text)
}

async function cutSubsets() {
  // Loaded by its path and only now, since the package exists just in the scratch folder and only
  // after the install.
  const { default: subsetFont } = await import(path.join(scratch, 'node_modules/subset-font/index.js'))
  for (const [language, blocks] of Object.entries(subsets)) {
    const name = `noto-sans-${language.toLowerCase()}`
    const text = blocks.map(number => charactersOf(UNICODE_RANGES[number])).join('')
    for (const [style, weight] of Object.entries({ Regular: '400Regular', Bold: '700Bold' })) {
      const font = await subsetFont(readFileSync(source(name, weight)), text, { targetFormat: 'truetype' })
      writeFileSync(place('NotoSans', `NotoSans${language}-Subset-${style}`), font)
    }
  }
  // One licence file serves all three languages, since their subsets share this folder.
  copyFileSync(licence('noto-sans-kr'), place('NotoSans', 'OFL', 'txt'))
}

/**
 * Both ends belong to the block: [65, 67] gives three characters, "ABC". Blocks must end at 0xFFFF
 * or below, because fromCharCode keeps only the lowest 16 bits.
 */
function charactersOf([first, last]) {
  return String.fromCharCode(...Array.from({ length: last - first + 1 }, (_, index) => first + index))
}
