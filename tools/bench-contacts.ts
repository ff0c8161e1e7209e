import type { Browser, Page } from '@playwright/test';
import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';

const FEW = 100;
const SMALL_AGENCY = 'porto-servicos';
const RUNS = 6;
/** So many pages of rows are read one after the other. */
const PAGES = 30;

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** The time on the processor, in microseconds, without that of other programs. */
  tdur?: number;
  args: { name?: string };
}

/** An agency with few contacts beside the one with ten thousand. */
function fillSmallAgency(services: Services): void {
  const records = contactRecords(services);
  const [sample] = records.all(SMALL_AGENCY, { type: 'person' });
  const { db_id: _, code: __, ...person } = sample!;
  for (let i = records.count(SMALL_AGENCY, { type: ['person', 'organization'] }); i < FEW; i++)
    records.insert(SMALL_AGENCY, { ...person, name: `Pessoa ${i}` });
}

/** How long it takes after a click until something is on the screen. */
function clickUntil(page: Page, click: string, shows: string): Promise<number> {
  return page.evaluate(
    ([click, shows]) =>
      new Promise<number>((done) => {
        const start = performance.now();
        document.querySelector<HTMLElement>(click!)!.click();
        const look = (): unknown =>
          document.querySelector(shows!) ? done(performance.now() - start) : requestAnimationFrame(look);
        look();
      }),
    [click, shows],
  );
}

async function firstRows(page: Page): Promise<number> {
  const { origin } = new URL(page.url());
  await page.goto('about:blank');
  await page.goto(origin);
  await page.locator('#menu-contacts').waitFor();
  await page.waitForTimeout(1000); // what starts after the first page is over
  return clickUntil(page, '#menu-contacts', 'contacts-page [role=row]');
}

async function openContact(page: Page): Promise<number> {
  const opened = await clickUntil(page, 'contacts-page [aria-rowindex="4"]', 'contact-pane dl');
  await clickUntil(page, 'contact-pane page-back-button button', 'desktop-details-empty-message');
  return opened;
}

/** The longest time that the page answers nothing while the work runs. */
async function longestBlock(page: Page, work: (page: Page) => Promise<void>): Promise<number> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['toplevel'] });
  await work(page);
  const { traceEvents: events } = JSON.parse((await browser.stopTracing()).toString()) as { traceEvents: TraceEvent[] };
  const threadOf = ({ pid, tid }: TraceEvent): string => `${pid} ${tid}`;
  const pages = new Set(
    events.filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain').map(threadOf),
  );
  return Math.max(...events.filter((event) => pages.has(threadOf(event))).map(({ tdur = 0 }) => tdur)) / 1000;
}

async function scrollThrough(page: Page): Promise<void> {
  for (let read = 0; read < PAGES; read++) {
    await page.getByRole('grid').evaluate((list) => (list.parentElement!.scrollTop += 50 * 56));
    await page.waitForTimeout(100);
  }
}

async function typeName(page: Page): Promise<void> {
  await page.getByRole('searchbox').pressSequentially('maria silva', { delay: 80 });
  await page.waitForTimeout(500);
}

async function signIn(
  browser: Browser,
  address: string,
  password: string,
  who: string,
  database: string,
): Promise<Page> {
  const context = await browser.newContext({
    viewport: { width: 1366, height: 768 },
    serviceWorkers: 'block',
    locale: 'pt-BR',
  });
  const page = await context.newPage();
  await page.goto(address);
  await page.locator('#login-email').fill(`${who}@kavori.local`);
  await page.locator('#login-password').fill(password);
  await page.keyboard.press('Enter');
  await page.locator('#menu-contacts').waitFor();
  await page.evaluate((database) => localStorage.setItem('x_current_database', database), database);
  return page;
}

/** The list of contacts in a small agency and in a large one: the figures should hardly differ. */
export async function benchContacts(
  browser: Browser,
  address: string,
  password: string,
  services: Services,
): Promise<void> {
  fillSmallAgency(services);
  const few = await signIn(browser, address, password, 'ana', SMALL_AGENCY);
  const many = await signIn(browser, address, password, 'diego', 'vale-grande');
  const print = (name: string, small: number, large: number, limit = ''): void =>
    console.log(
      `${name.padEnd(44)}${small.toFixed(0).padStart(6)} ms with ${FEW}, ${large.toFixed(0)} ms with 10,000${limit}`,
    );

  for (const [name, measure] of [
    ['first rows of the contacts', firstRows],
    ['a contact opens', openContact],
  ] as const) {
    const [small, large]: [number[], number[]] = [[], []];
    // Taking turns, both see the same machine; the best of several is what the client itself needs.
    for (let run = 0; run < RUNS; run++) {
      small.push(await measure(few));
      large.push(await measure(many));
    }
    print(name, Math.min(...small), Math.min(...large));
  }
  for (const [name, work] of [
    ['longest block while rows are added', scrollThrough],
    ['longest block while somebody searches', typeName],
  ] as const)
    print(name, await longestBlock(few, work), await longestBlock(many, work), ' of 50');
  await Promise.all([few.context().close(), many.context().close()]);
}
