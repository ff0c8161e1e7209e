/*
 * Answers both addresses of the start page with the client's index.html, which is read again at
 * each request.
 */
import { readFile } from 'node:fs/promises';
import path from 'node:path';
import type { FastifyInstance } from 'fastify';
import type { Settings } from '#platform/settings';

/** Serves the client's start page with these settings in place of the built ones. */
export function serveStartPage(app: FastifyInstance, client: string, settings: Partial<Settings>): void {
  // The given settings win over built ones of the same name, and the rest stay. Escaping "<" keeps
  // a value with "</script>" from ending the element early.
  const replace = (_: string, tag: string, built: string): string =>
    tag + JSON.stringify({ ...(JSON.parse(built) as object), ...settings }).replace(/</g, '\\u003c');
  for (const address of ['/', '/index.html']) {
    app.get(address, async (_request, reply) => {
      const page = await readFile(path.join(client, 'index.html'), 'utf8');
      return reply
        .type('text/html')
        .header('cache-control', 'no-cache')
        .send(page.replace(/(id="settings">)([^<]*)/, replace));
    });
  }
}
