/*
 * Collects the template values for a running lease, a running contract and the next visit. Leases
 * and contracts need the caller's right to read lease management, while visits are checked one by
 * one. Whatever isn't found leaves its keys out of the result, instead of setting them to empty
 * text.
 */
import { formatDate } from '#core/dates/date-format';
import { levelOnItem } from '#calendar/calendar-levels';
import { calendarRecords } from '#local/calendar/calendar-records';
import { contractRecords, RUNNING } from '#local/contracts/contract-records';
import { leaseRecords } from '#local/leases/lease-records';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { money } from './mail-properties.ts';
import type { Values } from './template-fields.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

const inBrazil = { language: 'pt-BR', timeZone: 'America/Sao_Paulo' };
/**
 * Cuts off the time first: "2026-03-01T22:00" is formatted as "2026-03-01".
 */
const day = (value: string): string => formatDate(value.slice(0, 10), 'dd/MM/yyyy', inBrazil);

/** What has been agreed with a contact: the running lease or contract, and the next visit. */
export function agreementValues(
  services: Services,
  call: Caller,
  contact: number | undefined,
  property: number | undefined,
): Values {
  const { database } = call;
  const who = contact ? String(contact) : undefined;
  // Without this, the lease query would have no condition but `over: false` and could return a
  // stranger's lease.
  if (!who && !property) return {};
  const reads = allows(levelOn(call.rules, 'lease_management'), 'read');
  const about = property ? { property } : {};
  const lease = reads
    ? leaseRecords(services).all(database, { over: false, ...about, ...(who && { tenants: { has: who } }) })[0]
    : undefined;
  const contract =
    reads && who ? contractRecords(services).all(database, { status: RUNNING, contacts: { has: who } })[0] : undefined;
  const now = new Date().toISOString();
  // Sorted by start, from now on, so the first visit that the caller may read is the next one.
  const visits = contact
    ? calendarRecords(services).all(database, { kind: 'visit', open: true, contact, start: { from: now } }, ['start'])
    : [];
  const visit = visits.find((item) => allows(levelOnItem(call, item), 'read'));
  // In `contrato.valor`, `||` also passes over zero: a monthly value of 0 and a value of 5000 give
  // 5000.
  return {
    ...(lease && {
      'locacao.codigo': lease.code,
      'locacao.aluguel': money(lease.value ?? 0),
      'locacao.vencimento': String(lease.due_day),
      'locacao.inicio': day(lease.start_at),
      'locacao.fim': day(lease.end_at),
      'locacao.duracao': String(lease.duration),
    }),
    ...(contract && {
      'contrato.codigo': contract.code,
      'contrato.valor': money(contract.monthly_value || contract.value || 0),
      'contrato.vencimento': String(contract.due_day),
      'contrato.inicio': day(contract.start_at),
    }),
    ...(visit && {
      'visita.data': formatDate(visit.initial_date, "EEEE, d 'de' MMMM", inBrazil),
      'visita.hora': formatDate(visit.initial_date, 'HH:mm', inBrazil),
    }),
  };
}
