import { rmSync } from 'node:fs';
import type { Page } from '@playwright/test';
import type { FastifyInstance } from 'fastify';
import { test as base } from '#e2e/faults';
import { demoFolder } from '#local/demo/demo-folder';
import { createServer } from '#local/server';
import type { Services } from '#local/services';

export const PASSWORD = 'a-password-for-the-walks';
const CLIENT = 'dist/client';

/** Removes the cards and the notice of a new version. */
function quietHome({ documents }: Services): void {
  for (const { id } of documents.find('dashboard')) documents.delete('dashboard', id);
  const { version } = documents.get<{ version: string }>('_config', 'lastVersion')!;
  for (const { id } of documents.find('usersProfile')) documents.update('usersProfile', id, { last_version: version });
}

/** Starts the product on a free port, with its own copy of the demo data. */
export class Product {
  readonly #client: string;
  readonly #cards: boolean;
  #folder?: string;
  #server?: { app: FastifyInstance; services: Services };
  #port = 0;

  /** Without `cards`, the home page has only the greeting and the shortcuts. */
  constructor(client = CLIENT, cards = true) {
    this.#client = client;
    this.#cards = cards;
  }

  get address(): string {
    return `http://localhost:${this.#port}`;
  }

  get services(): Services {
    return this.#server!.services;
  }

  async start(): Promise<void> {
    this.#folder ??= await demoFolder(PASSWORD);
    this.#server = await createServer({ folder: this.#folder, demoPassword: PASSWORD, client: this.#client });
    if (!this.#cards) quietHome(this.services);
    await this.#server.app.listen({ port: this.#port, host: '127.0.0.1' });
    this.#port = (this.#server.app.server.address() as { port: number }).port;
  }

  async stop(): Promise<void> {
    await this.#server?.app.close();
  }

  async end(): Promise<void> {
    await this.stop();
    if (this.#folder) rmSync(this.#folder, { recursive: true, force: true });
  }
}

export async function signIn(page: Page, product: Product, who = 'ana'): Promise<void> {
  // Skips the welcome screen of the installed app's first start.
  await page.goto(`${product.address}/#/login`);
  await page.getByLabel('E-mail').fill(`${who}@kavori.local`);
  await page.getByLabel('Senha', { exact: false }).first().fill(PASSWORD);
  await page.getByRole('button', { name: 'Entrar' }).click();
}

/** Starts a new product for each walk. */
export const test = base.extend<{ client: string; homeCards: boolean; product: Product }>({
  client: [CLIENT, { option: true }],
  // Off by default, because walks start on the home page and their locators would also match the cards.
  homeCards: [false, { option: true }],
  product: [
    async ({ client, homeCards }, use) => {
      const product = new Product(client, homeCards);
      await product.start();
      await use(product);
      await product.end();
    },
    // Started before the browsers, so that it is closed after them.
    { auto: true },
  ],
});

export { expect } from '@playwright/test';
