/*
 * Measures the page of one deal, with 300 and with 2000 deals and properties around it. `fill`
 * gives a linked rental a fixed number, so that `DEAL` can address it. The timed rows open that
 * deal first and then go on to the one it is linked to.
 */
import type { Page } from '@playwright/test';
import { dealRecords } from '#local/deals/deal-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, openAt } from './kit/measures.ts';
import { A_MOMENT, pageSize, time } from './kit/rows.ts';

const DEAL = 'deal/LOC-900';
/**
 * Matches once no status element is left inside, which the rows take as the end of counting.
 */
const COUNTED = 'deal-property-profile .ways:not(:has([role=status]))';

function fill(services: Services, database: string, count: number): void {
  const deals = dealRecords(services);
  // A rental with a search profile, linked to another deal that has one.
  const linked = deals.all(database, {}).find(({ links, interest }) => links.length && interest === 'rent')!;
  deals.update(database, linked.db_id, { number: 900 });
  // Copies are numbered from 1000 plus their position, so none takes 900, and they carry no links.
  fillUp(deals, database, count, (i) => ({ number: 1000 + i, favorite: 0, links: [] }));
  fillUp(propertyRecords(services), database, count);
}

const onDeal = (page: Page): Promise<void> => openAt(page, DEAL, COUNTED);
/**
 * The deal underneath already shows the same elements. Without the part about `.below`, the search
 * would find those and report almost no time.
 */
const openLinked = (page: Page, shows: string): Promise<number> =>
  clickUntil(page, 'deal-linked-items .entry', `.below ~ .page ${shows}`);

export const bench: Bench = {
  crowd: { few: 300, many: 2000, fill },
  rows: [
    // On phones, because there the page opens without the timeline, whose code a desktop loads later.
    pageSize(DEAL, COUNTED, { phone: true }),
    time('a deal shows', (page) => openLinked(page, 'deal-info'), { before: onDeal, limit: A_MOMENT }),
    time('its matches are counted', (page) => openLinked(page, COUNTED), { before: onDeal, limit: A_MOMENT }),
  ],
};
