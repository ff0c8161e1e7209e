/*
 * Measures the partners' page and the adverts on the portals, with 100 and with 2000 advertised
 * properties. `fill` puts that many properties into one plan. The steps form a chain from
 * `openAdverts` over `reachPlan` to `reachAll`, and a row either times a link of this chain or
 * starts from the end of one.
 */
import type { Page } from '@playwright/test';
import { adverts } from '#local/integrations/advert-records';
import { propertyRecords } from '#local/properties/property-records';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, size, time } from './kit/rows.ts';

const PARTNER = 'native-integrations button';
const HIGHLIGHT = 'highlights-section property-item';
const PORTALS = 'adverts-page [role=tab]:last-child';
const PLAN = 'advert-plan[aria-label="Padrão"]';
/**
 * Present once the plan shows its full list, so rows inside it tell that `showAll` has worked.
 */
const SCROLLER = `${PLAN} .scrolls .scroller`;

const openPartners = (page: Page): Promise<void> => openAt(page, 'integrations', PARTNER);
const openAdverts = (page: Page): Promise<void> => openAt(page, 'adverts', HIGHLIGHT);
const openPortals = (page: Page): Promise<number> => clickUntil(page, PORTALS, `${PLAN} [role=row]`);
const showAll = (page: Page): Promise<number> =>
  clickUntil(page, `${PLAN} view-more > button`, `${SCROLLER} [role=row]`);

/**
 * Reuses the measured step as preparation and drops the time it returns. `reachAll` does the same.
 */
async function reachPlan(page: Page): Promise<void> {
  await openAdverts(page);
  await openPortals(page);
}

async function reachAll(page: Page): Promise<void> {
  await reachPlan(page);
  await showAll(page);
}

async function removeOne(page: Page): Promise<void> {
  // Listens before the click, so that a quick save is not missed. The method is checked too, as a
  // mere read from a similar address must not end the wait.
  const written = page.waitForResponse(
    (reply) => reply.request().method() === 'POST' && reply.url().includes('/advert/'),
  );
  await page.locator(`${PLAN} [role=row] .icon-button`).first().click();
  await written;
}

export const bench: Bench = {
  crowd: {
    few: 100,
    many: 2000,
    fill(services, database, count) {
      const properties = propertyRecords(services);
      fillUp(properties, database, count);
      // The agency may have more properties than `count`, so the list is cut to keep the plan at
      // the size being measured.
      const places = properties
        .all(database)
        .slice(0, count)
        .map(({ db_id }) => db_id);
      const { db_id, advert_plans } = adverts(services).all(database, { name: 'ZAP' })[0]!;
      // `quantity` equals the number of places. The new list holds the first plan alone and so
      // replaces whatever plans the advert had, which requires an advert named ZAP with at least
      // one plan.
      adverts(services).update(database, db_id, { advert_plans: [{ ...advert_plans[0]!, quantity: count, places }] });
    },
  },
  rows: [
    pageSize('integrations', PARTNER),
    size("code that a partner's form adds", (page) => clickUntil(page, PARTNER, 'integrations-form form-section'), {
      before: openPartners,
    }),
    pageSize('adverts', HIGHLIGHT),
    time('the portals show their advertised properties', openPortals, { before: openAdverts, limit: A_MOMENT }),
    time('a plan shows all of them', showAll, { before: reachPlan }),
    block('longest block while they scroll by', (page) => scrollThrough(page, SCROLLER), { before: reachAll }),
    block('longest block while one is removed', removeOne, { before: reachAll }),
  ],
};
