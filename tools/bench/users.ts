/*
 * Benches the list of users, a user's profile and the properties in it. `fill` adds users that are
 * copies of one sample and gives a single user, Ana, a large number of properties, so the benches
 * of the list go to the users and those of the properties to Ana's profile. Clicks that only lead
 * to the starting point are chained in `before`, so that a bench measures just its last step.
 */
import type { Page } from '@playwright/test';
import type { UserProfile } from '#core/user/user-profile';
import { propertyRecords } from '#local/properties/property-records';
import { createUser } from '#local/users/user-records';
import { type Bench, fillUp } from './kit/bench.ts';
import { aimAt, clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, size, time } from './kit/rows.ts';

const CARD = 'page-administrator .cards button';
const USER = 'users user-item';
const PROPERTIES = 'user-profile [role=tab]:nth-child(2)';
const PROPERTY = 'user-properties property-item';

const openAdministrator = (page: Page): Promise<void> => openAt(page, 'administrator', CARD);
const openUsers = (page: Page): Promise<void> => openAt(page, 'settings/users', USER);
const openProfile = (page: Page): Promise<void> => openAt(page, 'user-profile/ana.martins', PROPERTIES);

/**
 * Reads two more pages of properties.
 */
async function readMoreProperties(page: Page): Promise<void> {
  for (let i = 0; i < 2; i++) {
    await scrollThrough(page, 'user-properties', 4);
    // Waiting begins before the click and is awaited after it, so that a fast response isn't
    // missed.
    const read = page.waitForResponse(/\/properties\?/);
    // A dispatched event reaches the button without the scrolling and the checks of a real click,
    // which would move the list in the middle of the measurement.
    await page.locator('user-properties .view-more').dispatchEvent('click');
    await read;
  }
}

export const bench: Bench = {
  // `count` is the number of users. Ana has ten times as many properties.
  crowd: {
    few: 30,
    many: 500,
    fill(services, database, count) {
      // The sample user has to exist already, as does a property of Ana's further down. Without
      // them the filling fails.
      const sample = services.documents.get<UserProfile>('usersProfile', 'sofia-camargo')!;
      for (let i = 0; i < count; i++) {
        // These are spread after the sample and replace its values, so that the users differ in
        // what identifies them, and share the rest. The search for "sofia 2" relies on the names:
        // of 30 new users it fits Sofia 2 and 20 to 29, of 500 also 200 to 299.
        const names = {
          uid: `user-${i}`,
          nickname: `user.${i}`,
          email: `user${i}@casa.exemplo`,
          fullname: `Sofia ${i}`,
        };
        createUser(services, { ...sample, ...names }, {});
      }
      const properties = propertyRecords(services);
      // The links of one of Ana's properties are given to the new ones, which ties them to her as
      // well. A count of 30 asks for 300 properties, one of 500 for 5000.
      const { links } = properties.all(database, { users: { has: 'ana-martins' } })[0]!;
      fillUp(properties, database, count * 10, () => ({ links, active: true, building: false }));
    },
  },
  rows: [
    pageSize('settings/users', USER),
    pageSize('user-profile', 'user-profile-details'),
    size("code that a profile's form adds", (page) => clickUntil(page, '[role=menuitem]', 'user-profile-form'), {
      // The form is behind a menu, so the menu is opened beforehand and only the click on its item
      // remains to be measured.
      before: (page) => openProfile(page).then(() => clickUntil(page, 'record-buttons button', '[role=menuitem]')),
    }),
    time('the users show', (page) => clickUntil(page, CARD, USER), { before: openAdministrator, limit: A_MOMENT }),
    time('a user opens', (page) => clickUntil(page, USER, 'user-profile-details'), { before: openUsers }),
    time('a user opens who was aimed at', (page) => clickUntil(page, USER, 'user-profile-details'), {
      // Differs from the bench above only in this step, so the two times show what aiming at a
      // user before the click brings.
      before: (page) => openUsers(page).then(() => aimAt(page, USER)),
    }),
    block('longest block while they scroll by', (page) => scrollThrough(page, 'users .scroller', 10), {
      before: openUsers,
    }),
    block('longest block while they are searched', (page) => page.getByRole('searchbox').pressSequentially('sofia 2'), {
      before: openUsers,
    }),
    time("a user's properties show", (page) => clickUntil(page, PROPERTIES, PROPERTY), {
      before: openProfile,
      limit: A_MOMENT,
    }),
    block('longest block while more of them are read', readMoreProperties, {
      before: (page) => openProfile(page).then(() => clickUntil(page, PROPERTIES, PROPERTY)),
    }),
  ],
};
