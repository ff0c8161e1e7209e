/*
 * Benches a contact's timeline with a long history of mixed entries. `fill` creates one contact
 * and writes its entries from old to new, and the oldest has a text of its own, by which the
 * benches know that they have reached the end. The steps build on each other: `inList` opens the
 * contacts, `inTimeline` picks the contact, `toTheEnd` scrolls until the oldest entry is there,
 * and `openNote` then works on that entry.
 */
import type { Page } from '@playwright/test';
import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { type HistoryEntry, tellHistory } from '#local/timeline/history';
import type { Bench } from './kit/bench.ts';
import { clickUntil, openAt, scrollThrough } from './kit/measures.ts';
import { A_MOMENT, block, pageSize, size, time } from './kit/rows.ts';

const CONTACT = 'contact-list [role=row]';
const ENTRY = 'entry-list [role=row]';
const NAME = 'Abel Abreu';
const FIRST_ENTRY = 'O começo de tudo';
const WORDS = 'Gostou da planta e da vista, mas achou o condomínio alto. ';

/** Adds entries of several types and heights to a contact. */
function fill(services: Services, database: string, count: number): void {
  const contacts = contactRecords(services);
  // The new contact takes its remaining fields from an existing person, so the database needs at
  // least one. The identifier and the code are left out, because they belong to that person.
  const { db_id: _id, code: _code, ...like } = contacts.all(database, { type: 'person' })[0]!;
  const { db_id } = contacts.insert(database, {
    ...like,
    name: NAME,
    firstname: 'Abel',
    lastname: 'Abreu',
    favorite: true,
  });
  const note = { parent_id: String(db_id), parent_type: 'person', users_mentioned: [] };
  for (let i = 0; i < count; i++) {
    // The text has one to five sentences: `i` = 7 gives 1 + 2 = 3. There are also five kinds, so
    // length and kind go together: the e-mails have three sentences, the messages five. Only entry
    // 0 has the special text, and it is a note, which `openNote` needs for its window.
    const text = i ? WORDS.repeat(1 + (i % 5)) : FIRST_ENTRY;
    const kinds: Pick<HistoryEntry, 'type' | 'details'>[] = [
      { type: 'note', details: { ...note, content: text } },
      { type: 'call', details: { description: text } },
      { type: 'email', details: { email_status: 'sent', email_subject: 'Proposta', email_body: `<p>${text}</p>` } },
      { type: 'system', details: { title: 'contact_manager_changed', content: 'Ana → <b>Bruno</b>' } },
      { type: 'whatsapp_message', details: { message: text, whatsapp_status: 'read' } },
    ];
    // Entries lie ten hours apart, and the newest is ten hours old. With a count of 100, entry 0
    // is 1000 hours old, about 42 days.
    const at = new Date(Date.now() - (count - i) * 36_000_000).toISOString();
    tellHistory(services, database, { of: [['person', db_id]], at, ...kinds[i % kinds.length]! });
  }
}

const inList = (page: Page): Promise<void> => openAt(page, 'contacts', CONTACT);

async function inTimeline(page: Page): Promise<void> {
  await inList(page);
  await page.locator(CONTACT, { hasText: NAME }).first().click();
  await page.locator(ENTRY).first().waitFor();
}

async function showActivities(page: Page): Promise<void> {
  await page.getByRole('tab', { name: 'Atividades' }).click();
  await page.locator(ENTRY).first().waitFor();
}

async function toTheEnd(page: Page): Promise<void> {
  // `count` doesn't wait, it only looks whether the oldest entry is in the page by now. If not,
  // the next stretch is scrolled. The limit turns an endless loop into an error when 401 stretches
  // weren't enough.
  for (let stretch = 0; !(await page.locator(ENTRY, { hasText: FIRST_ENTRY }).count()); stretch++) {
    if (stretch > 400) throw new Error('The timeline never came to its end.');
    await scrollThrough(page, ENTRY, 1);
  }
}

async function atTheEnd(page: Page): Promise<void> {
  await inTimeline(page);
  await toTheEnd(page);
}

/** Opens and closes the last note, and checks that it is still visible after the entries were reloaded. */
async function openNote(page: Page): Promise<void> {
  const note = page.locator(ENTRY, { hasText: FIRST_ENTRY });
  await note.click();
  // Measured after the click, because the click may itself scroll the note into view.
  const before = await note.boundingBox();
  await page.locator('note-details-modal').waitFor();
  // The wait for the response starts before the key is pressed. The other way round, a quick
  // response could pass unnoticed and the wait would run into its timeout.
  await Promise.all([page.waitForResponse('**/v1/timeline?*'), page.keyboard.press('Escape')]);
  await page.locator('timeline .spinner').waitFor({ state: 'detached' });
  // The locator finds the note again, even if the reload has replaced its element. Positions are
  // relative to the window, so a shift of more than two pixels means that the list has moved under
  // the reader.
  if (Math.abs((await note.boundingBox())!.y - before!.y) > 2) throw new Error('The timeline has lost its place.');
}

export const bench: Bench = {
  crowd: { few: 100, many: 2000, fill },
  rows: [
    size('code that a timeline adds to a property', showActivities, {
      before: (page) => openAt(page, 'properties/1', 'property-details [role=tab]'),
    }),
    pageSize('backup', 'revision-filter'),
    time('a timeline shows', (page) => clickUntil(page, CONTACT, ENTRY), { before: inList, limit: A_MOMENT }),
    block('longest block while all pages are added', toTheEnd, { before: inTimeline }),
    block('longest block on the way back up', (page) => scrollThrough(page, ENTRY, 20, -2800), { before: atTheEnd }),
    block('longest block when a note opens and closes', openNote, { before: atTheEnd }),
  ],
};
