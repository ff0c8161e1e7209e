import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { FastifyInstance } from 'fastify';
import { test as base } from '#e2e/faults';
import { createServer } from '#local/server';
import type { Services } from '#local/services';

export const PASSWORD = 'a-password-for-the-walks';
const CLIENT = 'dist/client';

/** The running product: its own services on a free port, with data of their own. */
export class Product {
  readonly #folder = mkdtempSync(path.join(tmpdir(), 'kavori-walk-'));
  #server?: { app: FastifyInstance; services: Services };
  #port = 0;

  get address(): string {
    return `http://localhost:${this.#port}`;
  }

  get services(): Services {
    return this.#server!.services;
  }

  async start(): Promise<void> {
    this.#server = await createServer({ folder: this.#folder, demoPassword: PASSWORD, crowd: 100, client: CLIENT });
    await this.#server.app.listen({ port: this.#port, host: '127.0.0.1' });
    this.#port = (this.#server.app.server.address() as { port: number }).port;
  }

  async stop(): Promise<void> {
    await this.#server?.app.close();
  }

  async end(): Promise<void> {
    await this.stop();
    rmSync(this.#folder, { recursive: true, force: true });
  }
}

export async function signIn(page: Page, product: Product, who = 'ana'): Promise<void> {
  // The installed app's first start would welcome the person.
  await page.goto(`${product.address}/#/login`);
  await page.getByLabel('E-mail').fill(`${who}@kavori.local`);
  await page.getByLabel('Senha', { exact: false }).first().fill(PASSWORD);
  await page.getByRole('button', { name: 'Entrar' }).click();
}

/** Each file of walks has the product to itself. */
export const test = base.extend<object, { product: Product }>({
  product: [
    async ({}, use) => {
      const product = new Product();
      await product.start();
      await use(product);
      await product.end();
    },
    { scope: 'worker' },
  ],
});

export { expect } from '@playwright/test';
