/*
 * Answers HTTP requests from a table that maps each path to a text, a buffer or a function that
 * writes the response itself, such as the one redirectTo makes.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { after } from 'node:test'

type Answer = string | Buffer | ((response: ServerResponse, request: IncomingMessage) => void)

/** A server on this machine that answers by path, and with 404 else. It ends with the tests of the file. */
export async function serve(answers: Record<string, Answer>): Promise<string> {
  const server = createServer((request, response) => {
    // The query isn't part of the key: "/a?b=1" finds "/a".
    const answer = answers[new URL(request.url!, 'http://localhost').pathname]
    if (typeof answer === 'function') answer(response, request)
    else Object.assign(response, { statusCode: answer === undefined ? 404 : 200 }).end(answer)
  })
  // Port 0 lets the system choose a free port, known once listening has begun.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  if (/\.test\.js$/.test(process.argv[1]))
    after(() => {
      server.closeAllConnections()
      server.close()
    })
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`
}

export const redirectTo =
  (address: string): Answer =>
  response =>
    response.writeHead(302, { location: address }).end()
