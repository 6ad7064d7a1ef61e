// Runs before everything else, which older versions of Node can't even read: so they must understand this.
const { engines, productName } = require('../package.json')

const needed = engines.node.match(/\d+\.\d+/g) // each the first of its line; all later lines will do
const [line, release] = process.versions.node.split('.').map(Number)
const isNewEnough = needed.some((version, i) => {
  const [first, least] = version.split('.').map(Number)
  return line === first ? release >= least : line > first && i === needed.length - 1
})
if (!isNewEnough) {
  console.error(
    `${productName} needs Node ${needed.join(', ')} or newer, and this is ${process.versions.node}.`,
  )
  process.exit(1)
}
