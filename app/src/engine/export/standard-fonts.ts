/*
 * Hands the PDF writer the measures of its built-in Courier, Helvetica and Times faces as imported
 * modules, so that it need not look for them on a disk.
 */
import * as pdfkit from 'pdfkit'
import Courier from 'pdfkit/standard-fonts/Courier'
import CourierBold from 'pdfkit/standard-fonts/CourierBold'
import CourierBoldOblique from 'pdfkit/standard-fonts/CourierBoldOblique'
import CourierOblique from 'pdfkit/standard-fonts/CourierOblique'
import Helvetica from 'pdfkit/standard-fonts/Helvetica'
import HelveticaBold from 'pdfkit/standard-fonts/HelveticaBold'
import HelveticaBoldOblique from 'pdfkit/standard-fonts/HelveticaBoldOblique'
import HelveticaOblique from 'pdfkit/standard-fonts/HelveticaOblique'
import TimesBold from 'pdfkit/standard-fonts/TimesBold'
import TimesBoldItalic from 'pdfkit/standard-fonts/TimesBoldItalic'
import TimesItalic from 'pdfkit/standard-fonts/TimesItalic'
import TimesRoman from 'pdfkit/standard-fonts/TimesRoman'

// A page has no files from which the PDF writer could read the measures of its own fonts.
const { registerStdFonts } = pdfkit as unknown as { registerStdFonts(...fonts: { name: string }[]): void }

// Runs once, when this module is first loaded, and exports nothing: it has to be imported for that
// effect before a document asks for one of these faces.
registerStdFonts(
  Courier,
  CourierBold,
  CourierBoldOblique,
  CourierOblique,
  Helvetica,
  HelveticaBold,
  HelveticaBoldOblique,
  HelveticaOblique,
  TimesBold,
  TimesBoldItalic,
  TimesItalic,
  TimesRoman,
)
