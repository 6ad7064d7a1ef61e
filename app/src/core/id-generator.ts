const DIGITS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/'
/** The two digits of each number below 4096. */
const PAIRS = Array.from({ length: 4096 }, (_, number) => DIGITS[number >> 6] + DIGITS[number & 63])

let counter = Math.floor(Math.random() * 0x10000)
let leadingTime = -1
let leadingDigits = ''

/** Makes element identifiers: 14 bytes in base64, told apart by time, a counter and a random number. */
export class IdGenerator {
  static generateGuid(): string {
    const taken = counter
    counter = (counter + 1) & 0xffff
    return encodeIdentifier(Date.now(), taken, Math.floor(Math.random() * 0x10000))
  }
}

let isWithheld = false

/** The identifier of an element that is being made; none within `withoutIdentifiers`. */
export const newIdentifier = () => (isWithheld ? '' : IdGenerator.generateGuid())

/** Makes an element without identifiers, for one that is read: its file has them. */
export function withoutIdentifiers<Made>(elementClass: new () => Made): Made {
  isWithheld = true
  try {
    return new elementClass()
  } finally {
    isWithheld = false
  }
}

/** Two zero bytes, eight of time in milliseconds, two of the counter and two of the random number. */
export function encodeIdentifier(time: number, counter: number, random: number): string {
  // All but the time's last byte changes only every 256 ms, and its digits end where that byte begins.
  const leading = Math.floor(time / 256)
  if (leading !== leadingTime) {
    leadingTime = leading
    leadingDigits = encodeLeadingTime(leading)
  }
  const low = ((time % 256) << 16) | counter
  const padding = `${DIGITS[(random << 2) & 63]}=`
  return leadingDigits + (PAIRS[low >> 12] + PAIRS[low & 4095] + PAIRS[random >> 4] + padding)
}

function encodeLeadingTime(time: number): string {
  let digits = ''
  for (let rest = time; digits.length < 12; rest = Math.floor(rest / 64)) digits = DIGITS[rest % 64] + digits
  return digits
}
