/*
 * Checks the release of a rental through the server's routes: who gets an e-mail, which home it
 * names and what a refusal leaves unchanged. All cases share one server and its records, so
 * changes made by one case remain for the next. For that reason each case creates its own deal and
 * looks only at the e-mails with that deal's id.
 */
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import type { Deal, DealDetails } from '#deals/deal';
import { RELEASE_SUBJECT } from '#deals/lease-release';
import { contactRecords, emailsOf } from '#local/contacts/contact-records';
import { freeHomes } from '#local/homes/free-homes';
import { emailRecords } from '#local/mail/mail-records';
import { propertyRecords } from '#local/properties/property-records';
import { startTestServer, type TestServer } from '#local/test-client';
import { reserveRecords } from './reserves/reserve-records.ts';

const AGENCY = 'serra-azul';
let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

/**
 * Takes the first contact that has an e-mail address. Without one wanted, it clears that contact's
 * values in the shared store, so later calls pick another contact. The title contains markup and a
 * word that must not turn up in the e-mail.
 */
async function rental(withEmail: boolean): Promise<Deal> {
  const contact = contactRecords(server.services)
    .all(AGENCY)
    .find((one) => emailsOf(one).length > 0)!;
  if (!withEmail) contactRecords(server.services).update(AGENCY, contact.db_id, { values: {} });
  const deal = { title: '<b>Studio</b>', value: 2500, interest: 'rent', contact_id: String(contact.db_id) };
  return (await server.as('ana').post<Deal>('/deals', { deal })).body;
}
/**
 * Fetches the deal again, since the object returned on creation doesn't show later changes.
 */
const read = async ({ db_id }: Deal): Promise<Deal> =>
  (await server.as('ana').get<DealDetails>(`/deal/${db_id}`)).body.deal;

it('sends one e-mail for a release, which names the home and not the title of the deal', async () => {
  const deal = await rental(true);
  const home = propertyRecords(server.services)
    .all(AGENCY)
    .find((one) => one.available_digital_real_estate)!;
  // An existing proposal serves as the template, and the second spread ties it to this deal and
  // home. This makes the home the only candidate.
  reserveRecords(server.services).insert(AGENCY, {
    ...reserveRecords(server.services).all(AGENCY, { proposal: true })[0]!,
    ...{ deal_id: Number(deal.db_id), property_id: home.db_id, status: 'active', code: 'release' },
  });
  await server.as('ana').post(`/deal/${deal.db_id}`, { deal: { send_for_lease_online: true } });
  // Saving the deal again as it was read must not send a second e-mail. The expected list below
  // has one entry, so a further e-mail would fail the test.
  await server.as('ana').post(`/deal/${deal.db_id}`, { deal: await read(deal) });
  const mails = emailRecords(server.services)
    .all(AGENCY)
    .filter((mail) => String(mail.deal_id) === deal.db_id);
  expect(mails).toMatchObject([{ subject: RELEASE_SUBJECT, body: expect.stringContaining(`em ${home.address}`) }]);
  expect(mails[0]!.body).not.toContain('Studio');
});

// Opinions are listed by home, and null means that none was given. In the first row the proposal
// for home 2 outweighs the liked home 1. In the third, disliking home 0 leaves home 1. In the
// last, two homes remain, so none is named.
it.each<[string, visits: (boolean | null)[], proposal: number | undefined, named: number | undefined]>([
  ['with the proposal, not the first one visited', [false, true, null], 2, 2],
  ['that the customer liked', [false, null, true], undefined, 2],
  ['that the customer did not dislike', [false, null], undefined, 1],
  ['only if it is certain', [null, null], undefined, undefined],
])('names the home %s', async (_, opinions, proposed, named) => {
  const { services } = server;
  const deal = await rental(true);
  const free = freeHomes(services);
  // Each address carries its index, which lets the digit in the e-mail identify the home. None is
  // available for online rental, so that preference can't decide the result.
  const homes = opinions.map((_opinion, i) => {
    const { db_id } = free();
    return propertyRecords(services).update(AGENCY, db_id, {
      address: `Rua ${i}`,
      available_digital_real_estate: false,
    })!;
  });
  // Each visit is linked to the deal and to one home, and is marked as done.
  for (const [i, visit_liked] of opinions.entries())
    await server.as('ana').post('/calendar-items', {
      item_type: CalendarItemTypeEnum.visit,
      calendar_item: {
        title: 'Visita',
        initial_date: `2026-03-0${i + 1}T12:00:00Z`,
        done: true,
        visit_liked,
        properties: [{ db_id: String(homes[i]!.db_id) }],
        links_timeline: [{ type: 'Deal', link_id: deal.db_id, title: '' }],
      },
    });
  if (proposed !== undefined)
    reserveRecords(services).insert(AGENCY, {
      ...reserveRecords(services).all(AGENCY, { proposal: true })[0]!,
      ...{ deal_id: Number(deal.db_id), property_id: homes[proposed]!.db_id, status: 'active', code: `home-${named}` },
    });
  await server.as('ana').post(`/deal/${deal.db_id}`, { deal: { send_for_lease_online: true } });
  const [mail] = emailRecords(services)
    .all(AGENCY)
    .filter((one) => String(one.deal_id) === deal.db_id);
  // Without a named home the pattern finds nothing, and undefined is compared with undefined. The
  // e-mail itself must still have been sent.
  expect(/Rua (\d)/.exec(mail!.body)?.[1]).toBe(named?.toString());
});

it('neither releases nor moves a deal if its contact has no e-mail address', async () => {
  const deal = await rental(false);
  // The stage is changed in the same request as the release, to show that the refusal stops both.
  const stage = deal.pipeline_group!.pipelines[2]!.db_id;
  const { status } = await server
    .as('ana')
    .post(`/deal/${deal.db_id}`, { deal: { stage, send_for_lease_online: true } });
  expect([status, (await read(deal)).stage]).toEqual([400, deal.stage]);
});
