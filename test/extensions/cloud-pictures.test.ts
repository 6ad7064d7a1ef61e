/*
 * Holds the picture folders under app/resources/assets against the map that drawPictures returns,
 * from file name to content. The first test wants the same set of files on disk and the same text
 * in each SVG. The second searches the names in the map for words people would type, and does not
 * look at the folders.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync, statSync } from 'node:fs'
import path from 'node:path'
import { test } from 'node:test'

const assets = path.join(import.meta.dirname, '../../app/resources/assets')
const { drawPictures } = await import(new URL('../../tools/make-cloud-pictures.mjs', import.meta.url).href)
const drawn: Map<string, string> = drawPictures()

test('the folders of cloud pictures hold what their lists name, and nothing else', () => {
  // A file that lies directly in the assets folder has no separator in its path and is left out;
  // slashes then match the keys of the map on each platform.
  const files = readdirSync(assets, { recursive: true, encoding: 'utf8' })
    .filter(file => file.includes(path.sep) && statSync(path.join(assets, file)).isFile())
    .map(file => file.replaceAll(path.sep, '/'))
  assert.deepEqual(files.sort(), [...drawn.keys()].sort(), 'run tools/make-cloud-pictures.mjs')
  for (const [file, svg] of drawn) {
    if (!file.endsWith('.svg')) continue
    assert.ok(
      readFileSync(path.join(assets, file), 'utf8') === svg,
      `${file}: run tools/make-cloud-pictures.mjs`,
    )
  }
})

test('people find the usual services by the names they say', () => {
  const wanted = {
    'aws/service-icons':
      'ec2 s3 lambda storage kubernetes eks rds dynamodb sqs sns cloudfront route-53 iam vpc kms',
    'aws/resource-icons': 'instance bucket function queue topic nat-gateway application-load-balancer role',
    'gcp/products': 'compute storage kubernetes gke run functions bigquery pubsub spanner sql dns iam',
  }
  const missing = Object.entries(wanted).flatMap(([folder, words]) => {
    const names = [...drawn.keys()].filter(file => file.startsWith(folder)).map(file => file.toLowerCase())
    // The search starts behind the folder's name, so that name cannot satisfy a word.
    return words.split(' ').filter(word => !names.some(name => name.includes(word, folder.length)))
  })
  assert.deepEqual(missing, [])
})
