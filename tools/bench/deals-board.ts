/*
 * Measures the deals board with 100 and with 2000 deals: how it shows, how it scrolls and drags
 * with many cards loaded, and how it matches deals with properties. `fill` spreads the deals over
 * the stages and gives them search profiles taken from real rows of the property table. It also
 * stores a property's code in `sought`, which `atProperty` reads later, so filling must come
 * before that row. The steps build on each other: `farDown` opens the board and reads on, and
 * `drop` carries a card before it lets go.
 */
import type { Page } from '@playwright/test';
import { dealRecords } from '#local/deals/deal-records';
import { profileFor } from '#local/deals/demo/demo-wishes';
import { pipelineGroups, stagesOf, usualGroup } from '#local/deals/pipelines/pipeline-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, time } from './kit/rows.ts';

const CARD = 'board-column deal-item-card';
const MATCHES = 'property-toolbar .alert-match';
const FIRST = 'board-column:first-child deal-item-card';

/** The code of a property that matches the search profile of some deals. */
let sought = '';

/** Adds properties, and deals with a search profile, half of them in the first stage. */
function fill(services: Services, database: string, count: number): void {
  const records = dealRecords(services);
  const group = usualGroup(services, database)!;
  const stages = stagesOf(services, database, group.db_id);
  // The properties are filled up before any are read, because the first 100 rows serve below as
  // patterns for the profiles.
  fillUp(propertyRecords(services), database, count);
  const properties = propertyRecords(services).page(database, { limit: 100 }).rows;
  sought = properties.find(({ active, status, sale_value }) => active && status === 'available' && sale_value)!.code;
  fillUp(records, database, count, (i) => ({ number: i + 1 }));
  records.all(database).forEach(({ db_id }, i) => {
    // Deals beyond `count` are removed, so an agency that starts with more than that still ends at
    // the wanted number.
    if (i >= count) return void records.remove(database, db_id);
    // Odd positions go to the first stage, even ones take turns in the rest. With five stages, 0,
    // 2, 4, 6 and 8 go to stages 1, 2, 3, 4 and 1 again. A group needs at least two stages, since
    // a remainder by zero would find none.
    const stage = stages[i % 2 ? 0 : 1 + ((i / 2) % (stages.length - 1))]!.db_id;
    const liked = properties[i % properties.length]!;
    records.update(database, db_id, {
      stage,
      value: liked.sale_value ?? 0,
      profile: [{ ...profileFor(liked), cities: [liked.city], db_id: 1 }],
    });
  });
  // Puts `next` well above the numbers of the copies, which end at `count`.
  pipelineGroups(services).update(database, group.db_id, { next: count + 1000 });
}

const onBoard = (page: Page): Promise<void> => openAt(page, 'deals', CARD);

/** Scrolls the first column until it has loaded 500 cards, or all. */
async function readFar(page: Page): Promise<void> {
  const more = page.locator('board-column:first-child .shapes.more');
  // Goes by the index that the last row states, not by how many rows are in the DOM. A row without
  // an index counts as 0, so the reading goes on.
  const deep = (): Promise<boolean> =>
    page
      .locator('board-column:first-child [role=row]')
      .last()
      .evaluate((row) => Number(row.ariaRowIndex) >= 500);
  while ((await more.count()) && !(await deep())) await scrollThrough(page, FIRST, 1);
}

async function farDown(page: Page): Promise<void> {
  await onBoard(page);
  await readFar(page);
}

/** Drags a card from the first column over the board, and holds it over the second one. */
async function carry(page: Page): Promise<void> {
  const { x, y, width } = (await page.locator('board-column').first().boundingBox())!;
  const cards = await Promise.all((await page.locator(FIRST).all()).map((card) => card.boundingBox()));
  // After scrolling, the first cards in the DOM can lie above the visible part. This takes the
  // first one that starts over 100 pixels below the column's top: with the column at 120, a card
  // at 180 is passed over and one at 260 is gripped at 280.
  await page.mouse.move(x + 60, cards.find((card) => card!.y > y + 100)!.y + 20);
  await page.mouse.down();
  // Each pair holds columns to the right and pixels down. With the first column at 20 and 300
  // wide, the pointer goes to 80, then 980, then back to 380, which is over the second column.
  for (const [columns, down] of [
    [0, 600],
    [3, 200],
    [1, 400],
  ] as const)
    await page.mouse.move(x + 60 + columns * width, y + down, { steps: 20 });
}

async function drop(page: Page): Promise<number> {
  await carry(page);
  // The promise is wrapped in an object, because `evaluateHandle` would wait for a bare one, and
  // that settles only after the mouse is released below. The listener must also be in place before
  // the release.
  const shown = await page.evaluateHandle(() => {
    // The id is read while the card is still held, and later tells whether this very card has
    // arrived in the second column.
    const key = document.querySelector('board-column .held')!.id;
    const waited = new Promise<number>((done) =>
      addEventListener('pointerup', ({ timeStamp }) => {
        // Counts from the event's own time stamp, so a delay before the listener runs is included.
        // It looks at once, and then again in each frame.
        const look = (): unknown =>
          document.querySelector(`board-column:nth-child(2) deal-item-card[id="${key}"]`)
            ? done(performance.now() - timeStamp)
            : requestAnimationFrame(look);
        look();
      }),
    );
    return { waited };
  });
  await page.mouse.up();
  return shown.evaluate(({ waited }) => waited);
}

/**
 * Sets up the filter but leaves its main button alone, because that click starts the measured
 * time.
 */
async function withProfile(page: Page): Promise<void> {
  await onBoard(page);
  await page.getByRole('button', { name: 'Filtros' }).click();
  await page.getByRole('radio', { name: 'Perfil de busca' }).check();
  await page.locator('property-accommodations label', { hasText: '2+' }).first().click();
}

/**
 * Builds the address when called, not when the module loads, as `sought` is still empty then.
 */
const atProperty = (page: Page): Promise<void> => openAt(page, `properties/${sought}/vale-grande`, MATCHES);

export const bench: Bench = {
  as: { who: 'diego', database: 'vale-grande' },
  crowd: { few: 100, many: 2000, fill },
  rows: [
    pageSize('deals', CARD),
    time('the board shows', (page) => clickUntil(page, '#menu-deals', CARD), { limit: A_MOMENT }),
    block('longest block while 500 cards are read', readFar, { before: onBoard }),
    block('longest block of a drag among them', (page) => carry(page).then(() => page.mouse.up()), { before: farDown }),
    { ...time('a drop shows', drop, { before: farDown }), runs: 2 },
    time(
      'a search by profile answers',
      (page) => clickUntil(page, 'filter-panel .button.main', `result-strip ~ board-columns ${CARD}`),
      { before: withProfile, limit: A_MOMENT },
    ),
    time("a property's matching deals show", (page) => clickUntil(page, MATCHES, 'matching-deals deal-item-card'), {
      before: atProperty,
      limit: A_MOMENT,
    }),
  ],
};
