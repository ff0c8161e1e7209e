/*
 * Builds the demo deals of the 'proposals' pipeline: a won deal for each customer of the story,
 * then a fixed number of invented ones. The won deals find their contacts in the demo book, while
 * the invented ones draw on the agency's other active contacts. The random draws share one
 * generator, so adding, removing or moving a call changes what the later fields receive.
 */
import { contactRecords } from '#local/contacts/contact-records';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { customers } from '#local/demo/story';
import type { Services } from '#local/services';
import type { DemoDeal } from './demo-plans.ts';

const MORE = 34;
const SERVICES: [name: string, from: number, to: number][] = [
  ['Administração completa', 3200, 6800],
  ['Portaria e limpeza', 9800, 21_000],
  ['Manutenção predial', 2600, 8400],
  ['Jardinagem', 900, 2400],
  ['Portaria remota', 4200, 7600],
];

/** Proposals of the agency for condominium services: signed ones, and some under negotiation. */
export function inventProposals(
  services: Services,
  { database, administrator }: DemoAgency,
  book: DemoBook,
  reasons: readonly string[],
): DemoDeal[] {
  const random = randomNumbers(1127);
  // A customer of 12 months gets since 402 and touched 368, so the deal was last touched 34 days
  // after it began.
  const signed = customers.map(({ key, name, service, monthly, months }): DemoDeal => ({
    key,
    pipeline: 'proposals',
    title: `${service}: ${String(name)}`,
    contact: book.find('contact', key).db_id,
    user: administrator,
    interest: 'buy',
    stage: 'win',
    value: monthly,
    since: months * 30 + 42,
    touched: months * 30 + 8,
    values: { servicos: [service.split(' ')[0]] },
  }));
  const known = new Set(signed.map((deal) => deal.contact));
  const contacts = contactRecords(services)
    .all(database, { active: true, type: ['person', 'organization'] })
    .filter((contact) => !known.has(contact.db_id));
  const others = Array.from({ length: MORE }, (_, i): DemoDeal => {
    const [service, from, to] = SERVICES[Math.floor(random() * SERVICES.length)]!;
    // Steps of 7 mix the contacts: with 20 of them the picks start 0, 7, 14, 1. At least one
    // contact must be left, because a remainder by zero gives no valid index.
    const contact = contacts[(i * 7) % contacts.length]!;
    const lost = i % 5 === 4;
    // Squaring the draw favours recent contact: 0.5 gives 7, not 15. Lost deals range from 20 to
    // 219.
    const touched = lost ? 20 + Math.floor(random() * 200) : Math.floor(random() ** 2 * 30);
    // Values are rounded to steps of 50, so 1395 becomes 1400. Tasks fall at -2, 1 or 4 days,
    // since i is then a multiple of 3.
    return {
      pipeline: 'proposals',
      title: `${service}: ${contact.name}`,
      contact: contact.db_id,
      user: administrator,
      interest: 'buy',
      stage: lost ? 'lost' : Math.floor(random() ** 1.4 * 5),
      ...(lost && { lostAt: 2, reason: reasons[i % reasons.length]! }),
      value: Math.round((from + random() * (to - from)) / 50) * 50,
      since: touched + 5 + Math.floor(random() * 30),
      touched,
      ...(i % 3 === 0 &&
        !lost && { task: { type: 'call' as const, title: 'Confirmar a data da assembleia', inDays: (i % 9) - 2 } }),
    };
  });
  return [...signed, ...others];
}
