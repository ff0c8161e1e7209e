/*
 * Tests the timeline from four sides: notes, visits, a long history and a user's own log. Each
 * test signs in and acts through the page, while the records are prepared or checked directly in
 * the product's services. This lets a test imitate a colleague's change, or build a history far
 * too long to type. Refused and failing replies are staged with routes that work once, so the next
 * attempt reaches the server.
 */
import { LINE_END } from '#e2e/presses';
import { expect, signIn, test } from '#e2e/product';
import { propertyRecords } from '#local/properties/property-records';
import { historyOf, historyRecords, tellHistory } from '#local/timeline/history';
import { AGENCY, button, choose, contact, entry, openAt, openTimeline } from './steps.ts';

test('a note with a mention and a deal is written, edited and deleted; the mentioned colleague is notified', async ({
  page,
  product,
  elsewhere,
}) => {
  await openTimeline(page, product, 'André Kawasaki');
  const editor = page.locator('timeline note-editor');
  await editor.getByRole('textbox').click();
  // Typing part of a name after `@` opens the suggestions; the option that is clicked completes
  // the mention.
  await page.keyboard.type('Combinar as chaves com @bru');
  await page.getByRole('option', { name: 'Bruno Nakamura' }).click();
  await page.keyboard.type('e @sof');
  await page.getByRole('option', { name: 'Sofia Camargo' }).click();
  // These two presses take the second mention out again, so the saved note must name the first
  // colleague alone.
  await page.keyboard.press('Backspace');
  await page.keyboard.press('Backspace');
  await button(editor, 'Vincular negócio').click();
  await page.locator('deal-search').getByRole('row').first().click();

  // The draft survives a change of tabs and a refusal.
  await page.getByRole('tab', { name: 'Dados' }).click();
  await page.getByRole('tab', { name: 'Atividades' }).click();
  // `times: 1` refuses the first save only. The second click sends the same draft to the real
  // server, which shows that the refusal didn't cost the user any text.
  await page.route('**/v1/timeline', (route) => route.fulfill({ status: 400, json: {} }), { times: 1 });
  await button(editor, 'Salvar').click();
  await expect(page.getByText('A nota não foi salva').first()).toBeVisible();
  await button(editor, 'Salvar').click();
  const note = entry(page, 'Combinar as chaves');
  await expect(note.locator('.user-name-badge')).toHaveText(['@Bruno Nakamura']);
  await expect(note.locator('[heading]')).toContainText('sobre');
  // The editor is emptied only after a successful save, ready for the next note.
  await expect(editor).not.toContainText('Combinar');
  const [stored] = historyOf(product.services, AGENCY, 'person', contact(product, 'André Kawasaki').db_id).filter(
    ({ details }) => String(details['content']).startsWith('Combinar'),
  );
  // An array given to `toMatchObject` must have the same length, so this also proves that the
  // deleted mention wasn't stored.
  expect(stored!.details['users_mentioned']).toMatchObject([{ db_id: 'bruno-nakamura' }]);

  // The colleague gets a separate page, so both users are signed in at the same time.
  const bruno = await elsewhere();
  await signIn(bruno, product, 'bruno');
  await bruno.locator('#menu-notifications').click();
  await expect(bruno.locator('notification')).toContainText('Combinar as chaves com @Bruno Nakamura');

  await note.locator('note-text').click();
  await button(page.getByRole('dialog'), 'Editar').click();
  const form = page.locator('note-form-modal');
  // Moves the cursor behind the existing text; otherwise the words typed next could land in the
  // middle of the note.
  await form.locator('[contenteditable=true]').press(LINE_END);
  await page.keyboard.type(' levar a planta');
  // In the meantime, a colleague removes the note's deal.
  const details = { ...stored!.details, links_timeline: [] };
  // The form was opened before this change and may still know the deal. The save that follows must
  // change the text without bringing the link back, which the missing "sobre" in the heading
  // confirms.
  historyRecords(product.services).update(AGENCY, stored!.db_id, { details });
  await button(form, 'Salvar').click();
  await expect(note).toContainText('@Bruno Nakamura e levar a planta');
  await expect(note.locator('[heading]')).not.toContainText('sobre');
  // The dialogs must be gone before the note is clicked again, since an open one would cover it.
  await expect(page.getByRole('dialog')).toHaveCount(0);

  await note.locator('note-text').click();
  await button(page.getByRole('dialog'), 'Ações').click();
  await page.getByRole('menuitem', { name: 'Excluir' }).click();
  await expect(note).toHaveCount(0);
});

test('a visit is planned on a property, and marked as done in its contact’s timeline', async ({ page, product }) => {
  // Takes the first active property that isn't a building; its code serves both to open the page
  // and to recognise the visit later.
  const [home] = propertyRecords(product.services).all(AGENCY, { building: false, active: true });
  await openAt(page, product, `properties/${home!.code}`);
  await page.getByRole('tab', { name: 'Atividades' }).click();
  await button(page, 'Adicionar atividade').click();
  await page.getByRole('menuitem', { name: 'Adicionar visita' }).click();
  await button(page, 'Vincular contato').click();
  await page.locator('search-contact input').fill('Alice Lima');
  await page.locator('found-contact', { hasText: 'Alice Lima' }).click();
  await button(page, 'Salvar').click();
  // Saving leaves the new visit's details open, and they have to be closed to reach the entry in
  // the timeline.
  await button(page.locator('calendar-item-details'), 'Fechar').click();
  await entry(page, 'Visita agendada com Alice Lima').getByRole('link', { name: 'Ver contato' }).click();

  // Finds the visit by its link to this property, because the contact may have other visits. The
  // exact name matters: without it, a code such as 12 would also match 123.
  const visit = page.locator('contact-frame timeline-item-visit', {
    has: page.getByRole('link', { name: `Imóvel ${home!.code}`, exact: true }),
  });
  await button(visit, 'Realizado').click();
  // The entry's wording changes once the visit is done, but the locator goes by the property's
  // link and so still finds it.
  await expect(visit).toContainText('Visita a imóveis');
  await visit.locator('.head').click();
  await expect(button(page.locator('calendar-item-details'), 'Reabrir')).toBeVisible();
});

test('a timeline is filtered, pinned and scrolled to its end, and keeps its scroll position', async ({
  page,
  product,
  faults,
}) => {
  const { db_id } = contact(product, 'Alice Lima');
  // Writes one note a day, counting on `Date.UTC` to carry days over into later months: 32 becomes
  // 1 February and 200 becomes 19 July 2015. Note 1 is therefore the oldest and comes last in the
  // timeline.
  for (let i = 1; i <= 200; i++)
    tellHistory(product.services, AGENCY, {
      of: [['person', db_id]],
      type: 'note',
      details: { content: `Conversa ${i}.`, parent_id: String(db_id), parent_type: 'person', users_mentioned: [] },
      at: new Date(Date.UTC(2015, 0, i)).toISOString(),
    });
  await openTimeline(page, product, 'Alice Lima');
  const filter = page.locator('timeline .filter');
  faults.expect(/500/);
  // The pattern needs the question mark of a query, so it catches reads of the timeline. Only the
  // first one fails.
  await page.route(/\/timeline\?/, (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await choose(page, filter, 'Visitas');
  await expect(page.getByText('O histórico não pôde ser carregado')).toBeVisible();
  // After a failed read the old entries stay and the filter returns to its former choice, so the
  // two still agree. The full stop in the text keeps one number from matching a longer one, as 1
  // would match 10 and 100.
  await expect(entry(page, 'Conversa 200.')).toBeVisible();
  await expect(filter).not.toContainText('Visitas');
  await choose(page, filter, 'Notas');
  await button(page, 'Fixar este filtro').click();
  // A reload drops what the page holds in memory, so the filter can only come back because it was
  // pinned.
  await page.reload();
  await expect(filter).toContainText('Notas');
  await expect(page.locator('timeline-item-note').first()).toBeVisible();
  await expect(page.locator('timeline-item-system')).toHaveCount(0);

  // More entries may load at each end reached, which makes the area taller, so the scroll is
  // repeated until the oldest note is in view. The short timeout and the zero interval pass
  // quickly to the next attempt.
  await expect(async () => {
    await page.locator('#person-content').evaluate((area) => area.scrollTo(0, area.scrollHeight));
    await expect(entry(page, 'Conversa 1.')).toBeInViewport({ timeout: 200 });
  }).toPass({ intervals: [0] });
  let reads = 0;
  // Counting starts after the long scroll, so only the reads caused by the deletion are added. A
  // small number shows that the many loaded pages aren't all fetched again.
  page.on('request', (request) => (reads += Number(request.url().includes('/timeline?'))));
  await entry(page, 'Conversa 3.').click();
  await button(page.getByRole('dialog'), 'Ações').click();
  await page.getByRole('menuitem', { name: 'Excluir' }).click();
  await expect(entry(page, 'Conversa 3.')).toHaveCount(0);
  // The neighbour of the deleted note is still in view, so the list didn't jump back to its top.
  await expect(entry(page, 'Conversa 2.')).toBeInViewport();
  expect(reads).toBeLessThanOrEqual(3);
});

test('a user’s log is filtered, and opens the changed records', async ({ page, product }) => {
  await openAt(page, product, 'user-profile');
  await page.getByRole('tab', { name: 'Atividades' }).click();
  await expect(entry(page, 'Entrou no Kavori').first()).toBeVisible();
  await choose(page, page.locator('user-logs-timeline .filter'), 'Imóvel');
  // Sign-ins don't concern a property, so their absence shows that the filter has taken effect
  // before a link is followed.
  await expect(entry(page, 'Entrou no Kavori')).toHaveCount(0);
  await entry(page, 'Alterou o imóvel').first().getByRole('link').click();
  await expect(page.locator('property-details')).toBeVisible();
});
