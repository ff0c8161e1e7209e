import { test as base, type BrowserContext, type BrowserContextOptions, expect, type Page } from '@playwright/test';
import { looksLikeKey, readTexts } from '#tools/texts';

const MISSING = 'missing text: ';
const OURS = /^(http|ws):\/\/(localhost|127\.0\.0\.1)[:/]/;
/** Messages of the browser for refused requests and lost connections, which walks cause on purpose. */
const NETWORK = /^(Failed to load resource|WebSocket connection to)/;
/** Caused by the walk's own scripts in frames without scripts. */
const SANDBOXED = 'Blocked script execution in';
const NO_CONNECTION = 'ERR_INTERNET_DISCONNECTED';

const texts = readTexts();
const known = new Set([...texts.flatMap(Object.keys), ...texts.flatMap(Object.values)]);

/** Collects errors in the browsers of a walk. */
class Faults {
  readonly #seen: Promise<string | undefined>[] = [];
  readonly #expected: RegExp[] = [];

  /** Accepts a fault that the walk causes on purpose: `faults.expect(/404 GET \/v1\/person\//)`. */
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
        // Ignore plain texts, and keys that were translated before the language file was loaded.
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
      // Replies that a walk mocks have no server address.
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
  /** Opens a page in another browser, as on a second device. */
  elsewhere: (options?: BrowserContextOptions) => Promise<Page>;
}

/** The base of all walks. It fails them on uncaught errors, console errors, keys without a text, 404 and 500. */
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
