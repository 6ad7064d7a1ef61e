export * from './blocks.js'
export * from './diagrams.js'
export * from './requirements.js'
