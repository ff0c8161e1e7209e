import { test as base, type BrowserContext, type BrowserContextOptions, expect, type Page } from '@playwright/test';
import { looksLikeKey, readTexts } from '#tools/texts';

const MISSING = 'missing text: ';
const OURS = /^(http|ws):\/\/(localhost|127\.0\.0\.1)[:/]/;
/** The browser's own words for a refusal or a lost connection, which the client has to live with. */
const NETWORK = /^(Failed to load resource|WebSocket connection to)/;
/** The walk's own scripts, in a page that may run none. */
const SANDBOXED = 'Blocked script execution in';
const NO_CONNECTION = 'ERR_INTERNET_DISCONNECTED';

const texts = readTexts();
const known = new Set([...texts.flatMap(Object.keys), ...texts.flatMap(Object.values)]);

/** What went wrong in a walk's browsers, whether or not it showed. */
class Faults {
  readonly #seen: Promise<string | undefined>[] = [];
  readonly #expected: RegExp[] = [];

  /** This walk brings about just this fault: `faults.expect(/404 GET \/v1\/person\//)`. */
  expect(fault: RegExp): void {
    this.#expected.push(fault);
  }

  async unexpected(): Promise<string[]> {
    const seen = (await Promise.all(this.#seen)).filter((fault) => fault !== undefined);
    return [...new Set(seen)].filter((fault) => !this.#expected.some((pattern) => pattern.test(fault)));
  }

  async watch(context: BrowserContext): Promise<void> {
    const note = (fault: string): void => void this.#seen.push(Promise.resolve(fault));
    context.on('weberror', (thrown) => note(`uncaught: ${thrown.error().message}\n${thrown.error().stack ?? ''}`));
    context.on('console', (message) => {
      const text = message.text();
      if (text.startsWith(MISSING)) {
        // Names and sentences pass through as well, and keys that were asked for before their file had arrived.
        const key = text.slice(MISSING.length);
        if (looksLikeKey(key) && !known.has(key)) note(text);
      } else if (message.type() === 'error') {
        const { url } = message.location();
        const livedWith = NETWORK.test(text) && (OURS.test(url) || text.includes(NO_CONNECTION));
        if (!livedWith && !text.startsWith(SANDBOXED)) note(`console error: ${text} (${url})`);
      }
    });
    context.on('response', (reply) => {
      if (!OURS.test(reply.url()) || (reply.status() !== 404 && reply.status() < 500)) return;
      const fault = `reply ${reply.status()} ${reply.request().method()} ${new URL(reply.url()).pathname}`;
      // A reply that the walk has made up comes from no server.
      this.#seen.push(
        reply.serverAddr().then(
          (server) => (server?.ipAddress ? fault : undefined),
          () => fault,
        ),
      );
    });
    await context.addInitScript((start) => {
      const told = new Set<string>();
      addEventListener('missing-text', (event) => {
        const key = (event as CustomEvent<string>).detail;
        if (!told.has(key)) console.debug(start + key);
        told.add(key);
      });
    }, MISSING);
  }
}

interface Fixtures {
  faults: Faults;
  /** A page in another browser, as on a second device. It closes with the walk. */
  elsewhere: (options?: BrowserContextOptions) => Promise<Page>;
}

/** What every walk stands on: it fails on an uncaught error, a console error, a key without a text, a 404 and a 500. */
export const test = base.extend<Fixtures>({
  faults: async ({}, use) => {
    const faults = new Faults();
    await use(faults);
    expect(await faults.unexpected(), 'faults on the way (see e2e/faults.ts)').toEqual([]);
  },
  context: async ({ context, faults }, use) => {
    await faults.watch(context);
    await use(context);
  },
  elsewhere: async ({ browser, faults }, use) => {
    const contexts: BrowserContext[] = [];
    await use(async (options) => {
      const context = await browser.newContext(options);
      contexts.push(context);
      await faults.watch(context);
      return context.newPage();
    });
    await Promise.all(contexts.map((context) => context.close()));
  },
});
