/*
 * Measures the home page with its cards switched on, with 200 and with 2000 deals. `fill` spreads
 * the deals over added users. The two timed rows leave home through `away` and come back by a
 * link, while the scrolling row uses the home page that the sign-in ends on.
 */
import type { Page } from '@playwright/test';
import type { UserProfile } from '#core/user/user-profile';
import { dealRecords } from '#local/deals/deal-records';
import type { Services } from '#local/services';
import { createUser } from '#local/users/user-records';
import { cardNames } from '#reports/home/dashboard-items';
import { type Bench, fillUp } from './kit/bench.ts';
import { followUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, time } from './kit/rows.ts';

/** Matches after all cards have loaded. */
const ALL_STAND = `home-page:has([data-card=${cardNames.at(-1)}]):not(:has([aria-busy=true]))`;

/** Adds deals, and a user for every forty of them. */
function fill(services: Services, database: string, count: number): void {
  const sample = services.documents.get<UserProfile>('usersProfile', 'sofia-camargo')!;
  // 200 deals make 5 users and 2000 make 50. A count below 40 would make none and leave the copies
  // without a user.
  const users = Array.from({ length: count / 40 }, (_, i) => `user-${i}`);
  for (const uid of users)
    createUser(services, { ...sample, uid, nickname: uid, email: `${uid}@casa.exemplo`, fullname: `Sofia ${uid}` }, {});
  // The copies go to the users in turn: with 50 users, copy 207 belongs to `user-7`.
  fillUp(dealRecords(services), database, count, (i) => ({
    number: 1000 + i,
    favorite: 0,
    links: [],
    user: users[i % users.length]!,
  }));
}

/** Leaves home, in a window so high that it will show all cards at once. */
async function away(page: Page): Promise<void> {
  // The page must be elsewhere first. At home the link would lead to the address already open, and
  // the cards would be found at once.
  await openAt(page, 'reports', 'button.report');
  await page.setViewportSize({ width: 1366, height: 2800 });
}

export const bench: Bench = {
  homeCards: true,
  crowd: { few: 200, many: 2000, fill },
  rows: [
    time('greeting and shortcuts show', (page) => followUntil(page, 'home', 'menu-shortcuts li'), { before: away }),
    time('all cards stand', (page) => followUntil(page, 'home', ALL_STAND), { before: away, limit: A_MOMENT }),
    block('longest block in scrolling through the cards', (page) => scrollThrough(page, '.columns', 10, 250)),
  ],
};
