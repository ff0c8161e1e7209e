/*
 * Measures the pages around networks: a large network, its about panel, its members and the choice
 * of networks to join. `fill` gives one existing network many members and creates further networks
 * that share these members. The preparations start from two places: `openLarge` opens the large
 * network, from which `findMembers` goes on to a search, and `openNetworks` opens the list, from
 * which `openExisting` goes on to the cards.
 */
import type { Page } from '@playwright/test';
import type { UserProfile } from '#core/user/user-profile';
import { newMembership } from '#local/networks/memberships';
import { EVERYBODY, networkOf, networkRecords } from '#local/networks/network-records';
import { createUser } from '#local/users/user-records';
import { type Bench, fillUp } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, size, time } from './kit/rows.ts';

const LARGE = 'rede:imoveis-sem-fronteiras';
const ADD = 'network-list .add';
const CARD = 'add-network network-card';
const ABOUT = 'networks-page .posts > header .button';
const MEMBER = 'network-about .members li';

const openNetworks = (page: Page): Promise<void> => openAt(page, 'networks', 'network-item');
const openLarge = async (page: Page): Promise<void> => {
  await openAt(page, `networks/${LARGE}`, 'post-content');
  // The properties are awaited in addition to the posts, so that their arrival doesn't fall into
  // the measurement that follows.
  await page.locator('available-properties property-item').first().waitFor();
};
/**
 * Uses the same click that other rows measure, here as a preparation for scrolling and searching.
 */
const openExisting = (page: Page): Promise<unknown> => openNetworks(page).then(() => clickUntil(page, ADD, CARD));

async function findMembers(page: Page): Promise<void> {
  await openLarge(page);
  await clickUntil(page, ABOUT, MEMBER);
  await page.getByRole('button', { name: 'Remover membro da rede' }).click();
  // Matches the full names that `fill` gives to the new users, "Sofia 0" and so on, so the list is
  // long enough to scroll.
  await page.getByRole('searchbox').fill('sofia');
  await clickUntil(page, 'network-members-modal .search > .button', 'network-members-modal list-text');
}

export const bench: Bench = {
  // `count` is the number of members of one network. There are three networks for every ten of them.
  crowd: {
    few: 50,
    many: 1000,
    fill(services, _database, count) {
      const networks = networkRecords(services);
      // An existing profile serves as the pattern for the new users, who also share its database.
      const diego = services.documents.get<UserProfile>('usersProfile', 'diego-vale')!;
      const memberships = Array.from({ length: count }, (_, i) => {
        const names = { uid: `user-${i}`, nickname: `user.${i}`, email: `user${i}@casa.exemplo` };
        // `names` comes after the profile in the object, so that its `uid`, nickname and e-mail
        // replace the copied ones. The user with `i` 7 becomes `user-7`.
        createUser(services, { ...diego, ...names, fullname: `Sofia ${i}` }, {});
        return newMembership({ user_id: names.uid, database: diego.database });
      });
      const large = networkOf(services, LARGE)!;
      // The network keeps its present members, and the new ones are added after them.
      networks.update(EVERYBODY, large.db_id, { memberships: [...large.memberships, ...memberships] });
      // For 50 members the target is 15 networks, for 1000 it is 300. The network with `i` 5
      // belongs to `user-5` and has the 20 members from `user-5` to `user-24`, so neighbouring
      // networks overlap. The users must exist by now, as owners and members refer to them.
      fillUp(networks, EVERYBODY, count * 0.3, (i) => ({
        name: `Rede ${i}`,
        database: `rede:${i}`,
        owner: { user_id: memberships[i]!.user_id, database: diego.database },
        memberships: memberships.slice(i, i + 20),
      }));
    },
  },
  rows: [
    size('code that a network adds', openLarge),
    size("code that a network's about panel adds", (page) => clickUntil(page, ABOUT, MEMBER), { before: openLarge }),
    size('code that adding a network adds', (page) => clickUntil(page, ADD, CARD), { before: openNetworks }),
    time('the networks to choose from show', (page) => clickUntil(page, ADD, CARD), {
      before: openNetworks,
      limit: A_MOMENT,
    }),
    block('longest block while they scroll by', (page) => scrollThrough(page, 'add-network .scroller', 6), {
      before: openExisting,
    }),
    block('longest block while they are searched', (page) => page.getByRole('searchbox').pressSequentially('rede 2'), {
      before: openExisting,
    }),
    time("a network's members show", (page) => clickUntil(page, ABOUT, MEMBER), { before: openLarge, limit: A_MOMENT }),
    block(
      'longest block while found members scroll by',
      (page) => scrollThrough(page, 'network-members-modal .scroller', 10),
      {
        before: findMembers,
      },
    ),
  ],
};
