import { expect, type Page, type Request } from '@playwright/test';

/** Elements that show that content is loading. */
const WAITING = '[aria-busy=true], .spinner, .shape, .shapes:not(.more)';

interface LiveMessage {
  id: number;
  do?: string;
  of?: number;
  error?: string;
}

/** Watches the requests of a page, to tell when it has loaded completely and which requests were refused. */
export class StandingPage {
  readonly #page: Page;
  /** Requests without a reply so far: HTTP requests, and messages on the socket by their id. */
  readonly #open = new Map<Request | number, string>();
  readonly #refused: string[] = [];
  #asked = 0;

  /** Create it before the page is loaded. */
  constructor(page: Page) {
    this.#page = page;
    page.on('request', (request) => this.#ask(request, request.url()));
    page.on('requestfinished', (request) => this.#open.delete(request));
    page.on('requestfailed', (request) => this.#open.delete(request));
    page.on('response', (reply) => {
      if (reply.status() >= 400) this.#refused.push(`${reply.status()} ${reply.request().method()} ${reply.url()}`);
    });
    page.on('websocket', (socket) => {
      socket.on('framesent', ({ payload }) => {
        const message = JSON.parse(String(payload)) as LiveMessage;
        if (message.do === 'stop') this.#open.delete(message.of!);
        else this.#ask(message.id, String(payload));
      });
      socket.on('framereceived', ({ payload }) => {
        const { id, error } = JSON.parse(String(payload)) as LiveMessage;
        if (error) this.#refused.push(`${error} ${this.#open.get(id)}`);
        this.#open.delete(id);
      });
    });
  }

  /** Waits until all requests have replies and nothing on the page loads or moves. */
  async stands(): Promise<void> {
    const missing = async (): Promise<string[]> => {
      const [asked, open] = [this.#asked, [...this.#open.values()]];
      if (open.length) return open;
      const unrest = await this.#page.evaluate(unrestOnScreen, WAITING);
      return this.#asked === asked ? unrest : ['a further question'];
    };
    await expect.poll(missing, { message: 'the page stands', intervals: [20], timeout: 30_000 }).toEqual([]);
  }

  /** Returns the refused requests since the last call. */
  takeRefusals(): string[] {
    return this.#refused.splice(0);
  }

  #ask(question: Request | number, text: string): void {
    this.#asked++;
    this.#open.set(question, text);
  }
}

/** Runs in the page. Lists what is still loading or moving. */
async function unrestOnScreen(waiting: string): Promise<string[]> {
  const unrest: string[] = [];
  const changes = new MutationObserver(() => unrest.push('still being drawn'));
  changes.observe(document.body, { childList: true, subtree: true });
  // Wait for delayed work, and then for the observers that react to visible elements.
  await new Promise((next) => requestIdleCallback(next, { timeout: 500 }));
  await new Promise((next) => requestAnimationFrame(() => requestAnimationFrame(next)));
  changes.disconnect();
  if (document.fonts.status === 'loading') unrest.push('a font');
  if (
    document
      .getAnimations()
      .some(({ playState, effect }) => playState === 'running' && effect?.getTiming().iterations !== Infinity)
  )
    unrest.push('a movement');
  for (const element of document.querySelectorAll(waiting)) {
    const inView =
      element.checkVisibility({ visibilityProperty: true }) && element.getBoundingClientRect().top < innerHeight;
    if (inView) unrest.push(element.outerHTML.slice(0, 200));
  }
  return unrest;
}
