/*
 * Runs a product for one bench and supplies pages on which its rows are measured. `start` comes
 * first, since it starts the product, selects the user's database and adds the records. For a
 * measurement, `prepare` opens a page in a browser context of its own and `measure` takes that
 * page, returns the number and closes the context, so a page serves one measurement. `end` stops
 * the product.
 */
import type { Browser, Page } from '@playwright/test';
import { PASSWORD, Product } from '#e2e/product';
import type { Bench, BenchRow } from './bench.ts';
import { codeAtRest } from './measures.ts';

const SLOW_PHONE = { latency: 50, megabits: 10, processor: 4 };
/** After this time the client has preloaded the code of its dialogs, which would otherwise sometimes be measured. */
const FETCHED_AHEAD = 2500;

export async function signIn(page: Page, who = 'ana'): Promise<void> {
  await page.locator('#login-email').fill(`${who}@kavori.local`);
  await page.locator('#login-password').fill(PASSWORD);
  await page.keyboard.press('Enter');
  await page.locator('home-page h2').first().waitFor();
}

async function slowDown(page: Page): Promise<void> {
  const tools = await page.context().newCDPSession(page);
  // The protocol expects bytes per second, and a megabit has 125,000 bytes: 10 megabits become
  // 1,250,000.
  const speed = SLOW_PHONE.megabits * 125_000;
  await tools.send('Network.enable');
  await tools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: SLOW_PHONE.latency,
    downloadThroughput: speed,
    uploadThroughput: speed,
  });
  await tools.send('Emulation.setCPUThrottlingRate', { rate: SLOW_PHONE.processor });
}

/** A running product with the records of a bench. Each run gets a new browser. */
export class Stage {
  readonly #product: Product;
  readonly #browser: Browser;
  readonly #as: NonNullable<Bench['as']>;

  constructor(browser: Browser, { as = { who: 'ana', database: 'serra-azul' }, homeCards = false }: Bench) {
    this.#product = new Product(undefined, homeCards);
    this.#browser = browser;
    this.#as = as;
  }

  /**
   * The user's account must exist, or this fails before `fill` runs. The records are then added
   * within one transaction.
   */
  async start(fill?: (services: Product['services'], database: string) => void): Promise<void> {
    await this.#product.start();
    const { services } = this.#product;
    const { uid } = services.accounts.byEmail(`${this.#as.who}@kavori.local`)!;
    services.documents.update('usersProfile', uid, { x_current_database: this.#as.database });
    services.db.transaction(() => fill?.(services, this.#as.database));
  }

  /** Opens a page and brings it to the start of the row's measurement. */
  async prepare(row: BenchRow): Promise<Page> {
    const page = await this.#open(row.phone);
    // The page is still blank here, so a signed-out row has to open its address itself.
    if (row.signedOut) return page;
    await page.goto('/');
    await signIn(page, this.#as.who);
    if (row.unit === 'kB') await page.waitForTimeout(FETCHED_AHEAD);
    await codeAtRest(page);
    return page;
  }

  async measure(row: BenchRow, page: Page): Promise<number> {
    try {
      // Signing in and waiting are done at full speed. The row's own `before` runs inside
      // `row.measure` and is therefore slowed down too.
      if (row.phone) await slowDown(page);
      return await row.measure(page);
    } finally {
      await page.context().close();
    }
  }

  end(): Promise<void> {
    return this.#product.end();
  }

  async #open(phone = false): Promise<Page> {
    const context = await this.#browser.newContext({
      baseURL: this.#product.address,
      viewport: phone ? { width: 390, height: 844 } : { width: 1366, height: 768 },
      hasTouch: phone,
      serviceWorkers: 'block',
      locale: 'pt-BR',
      timezoneId: 'America/Sao_Paulo',
    });
    return context.newPage();
  }
}
