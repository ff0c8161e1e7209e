/*
 * Gives the first demo story a record of past changes. The stored records are taken as the result,
 * and an earlier state is made up for each by altering a copy, so the latest revision agrees with
 * what the demo shows. The deleted contact is different: it is really inserted and removed, and
 * reported through `tellOfContact` like any other deletion. The records must exist before this
 * runs.
 */
import { calendarRecords } from '#local/calendar/calendar-records';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { contractRecords } from '#local/contracts/contract-records';
import { dealRecords } from '#local/deals/deal-records';
import { stagesOf } from '#local/deals/pipelines/pipeline-records';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import { leaseRecords } from '#local/leases/lease-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';
import { tellOfContact } from '../contact-events.ts';
import { keepRevision } from '../revisions.ts';

const HOUR = 3_600_000;
const MANY = 24;
const FEW = 5;

/** Writes some weeks of changes, and a contact that was deleted by mistake. */
export function writeDemoRevisions(
  services: Services,
  { database, administrator, story }: DemoAgency,
  book: DemoBook,
): void {
  // Other agencies get no revisions. The names used below, such as 'caio', have to be in this
  // story's book.
  if (story !== 'homes') return;
  // Counts back from yesterday: 0 gives yesterday at 09:10, 1 the day before at 10:17. The padding
  // is for the hour 9, which would otherwise have one digit.
  const at = (i: number): string => book.at(-i - 1, `${9 + (i % 9)}:${10 + ((i * 7) % 49)}`.padStart(5, '0'));
  const now = new Date().toISOString();
  const brokers = [administrator, 'bruno-nakamura', 'sofia-camargo', 'thiago-barreto'];
  const by = (i: number): string => brokers[i % brokers.length]!;

  for (const [i, after] of propertyRecords(services)
    .all(database, { building: false, active: true })
    .slice(-MANY)
    .entries()) {
    // The earlier price is about 5 % higher, in steps of 50, so the revision shows a reduction:
    // 1000 comes from 1050. Null and 0 stay as they are.
    const raised = (value: number | null): number | null => value && Math.round((value * 1.05) / 50) * 50;
    const before = {
      ...after,
      sale_value: raised(after.sale_value),
      rental_value: raised(after.rental_value),
      updated_at: after.created_at,
    };
    keepRevision(services, database, { kind: 'property', id: after.db_id, before, after, by: by(i), at: at(i) });
  }
  for (const [i, after] of dealRecords(services)
    .page(database, { where: { status: 'in progress' }, order: ['touched'], limit: MANY })
    .rows.entries()) {
    // The deal seems to have moved here from the first stage of its pipeline, which therefore
    // needs at least one. A deal still in that stage only differs in its description and date.
    const [first] = stagesOf(services, database, after.group);
    const before = { ...after, stage: first!.db_id, description: '', updated_at: after.created_at };
    // Dated with the deal's own last change, but capped at now, so that no revision lies in the
    // future.
    keepRevision(services, database, {
      kind: 'deal',
      id: after.db_id,
      before,
      after,
      by: after.user || by(i),
      at: after.updated_at < now ? after.updated_at : now,
    });
  }
  const contacts = contactRecords(services);
  for (const [i, after] of contacts
    .all(database, { type: ['person', 'organization'] })
    .slice(-MANY)
    .entries())
    keepRevision(services, database, {
      kind: 'contact',
      id: after.db_id,
      before: { ...after, tags: ['contact'] },
      after,
      by: by(i),
      at: at(i),
    });
  // Doubling the index leaves two days between revisions: 1, 3, 5, 7 and 9 days ago.
  for (const [i, after] of contacts.all(database, { type: 'lead' }).slice(-FEW).entries())
    keepRevision(services, database, {
      kind: 'lead',
      id: after.db_id,
      before: { ...after, tags: [], updated_at: after.created_at },
      after,
      by: by(i),
      at: at(i * 2),
    });
  const parameters = agencyParameters(services, database);
  // An agency has one set of parameters, so the database name serves as the id. The watermark is
  // copied as well, because changing its density in place would alter `after` too.
  keepRevision(services, database, {
    kind: 'parameters',
    id: database,
    before: { ...parameters, watermark: { ...parameters.watermark, density: 70 } },
    after: parameters,
    by: administrator,
    at: at(FEW),
  });

  // The constant type keeps each kind a literal, as `keepRevision` needs it, instead of widening
  // it to a string.
  const agreements = [
    ['lease', leaseRecords(services).all(database)],
    ['signature_and_sale', contractRecords(services).all(database)],
  ] as const;
  for (const [kind, records] of agreements)
    for (const [i, after] of records.slice(-FEW).entries()) {
      // The agreed value seems to have been lowered by 100, while the stored agreement is
      // unchanged.
      const before = { ...after, value: after.value + 100, updated_at: after.created_at };
      keepRevision(services, database, { kind, id: after.db_id, before, after, by: administrator, at: at(i * 3) });
    }
  for (const [i, after] of calendarRecords(services).all(database, { series: 0 }).slice(-FEW).entries()) {
    const before = { ...after, description: '<p>A confirmar.</p>', updated_at: after.created_at };
    keepRevision(services, database, { kind: 'calendar', id: after.db_id, before, after, by: after.user, at: at(i) });
  }

  // Leaves out the id and code, which belong to the existing contact. The copy is removed below by
  // the id that `insert` returns.
  const { db_id: _id, code: _code, ...like } = book.find<StoredContact>('contact', 'caio');
  const twice = contacts.insert(database, {
    ...like,
    firstname: 'Caio',
    lastname: 'Ferreira Lopes',
    name: 'Caio Ferreira Lopes',
    // The agency refuses duplicate phones and addresses, also when a contact is restored.
    values: { ...like.values, phone: [], email: [] },
    updated_at: new Date(Date.now() - 50 * HOUR).toISOString(),
  });
  contacts.remove(database, twice.db_id);
  // Without `after` this counts as a deletion, so the last state is kept as a revision and no
  // event is written.
  tellOfContact(services, database, { before: twice, by: administrator, at: book.at(-2, '18:05') });
}
