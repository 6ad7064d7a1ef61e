#!/usr/bin/env node
// The command `tessaly`. The program itself is built by `npm start` or `npm run build`.
import '../src/main-process/main.js'
