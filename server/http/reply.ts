/*
 * Writes the server's answers: plain content, JSON, files and refusals. The other senders set
 * their headers first and then go through `send`, which ends the response, so no header can be
 * added after it.
 */
import type { ServerResponse } from 'node:http'
import type { FileReply, Refusal } from '../engine/definition/definitions.ts'

const types: Record<string, string> = {
  pdf: 'application/pdf',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  zip: 'application/zip',
  svg: 'image/svg+xml',
  png: 'image/png',
  jpg: 'image/jpeg',
  txt: 'text/plain; charset=utf-8',
}

export function send(response: ServerResponse, status: number, content?: string | Buffer) {
  response.statusCode = status
  response.end(content)
}

export function sendJson(response: ServerResponse, status: number, value: unknown) {
  response.setHeader('Content-Type', 'application/json; charset=utf-8')
  send(response, status, JSON.stringify(value))
}

export function sendFile(response: ServerResponse, { name, bytes }: FileReply) {
  const extension = name.split('.').at(-1)?.toLowerCase() ?? ''
  response.setHeader('Content-Type', types[extension] ?? 'application/octet-stream')
  // Node refuses header values with Cyrillic letters, so the name travels percent-encoded.
  response.setHeader('FileName', encodeURIComponent(name))
  send(response, 200, bytes)
}

/** Downloads read the reason from the headers, all other requests from the body. */
export function sendRefusal(response: ServerResponse, { status, reply }: Refusal) {
  if (reply.title) response.setHeader('error-title', inHeader(reply.title))
  if (reply.mess) response.setHeader('error-mess', inHeader(reply.mess))
  // With status 200 the caller can't tell a refusal by its status, so the body says `error: true`.
  sendJson(response, status, status === 200 ? { error: true, ...reply } : reply)
}

/**
 * A real plus has become %2B by then, so `+` stands only for a space.
 */
const inHeader = (text: string) => encodeURIComponent(text).replaceAll('%20', '+')
