import { levelOnItem } from '#calendar/calendar-levels';
import { spanOf } from '#calendar/item-days';
import { addMonths, firstOfMonth } from '#core/dates/day';
import { nextReadjustment } from '#leases/readjustment-day';
import { agencyDay } from '#local/settings/agency-day';
import { openOn } from '#invoices/invoice-amounts';
import { LAST_DAY } from '#leases/lease-enums';
import { calendarRecords, type StoredItem } from '#local/calendar/calendar-records';
import { zoneOfPlace } from '#local/calendar/clocks';
import { contractRecords, RUNNING, type StoredContract } from '#local/contracts/contract-records';
import { readjustmentOn, withPresentRent } from '#local/leases/billing/readjustment';
import { documentAddress } from '#local/invoices/invoice-document';
import { invoiceRecords, OPEN } from '#local/invoices/invoice-records';
import { leaseRecords, type Readjustment, type StoredLease } from '#local/leases/lease-records';
import { ownAddress } from '#local/own-address';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyMoney, type Money } from '#local/settings/agency-money';
import type { TextTemplateTransformLink } from '#mail/text-template';
import { addressLine } from '#properties/address-line';
import { propertiesFor } from '../mail-properties.ts';
import type { Values } from './template-fields.ts';
import { listed, moneyOrBlank, type TemplateWords, writeDate, writeDay } from './template-words.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/** "com caução de R$ 9.000,00" */
function guaranteeOf(
  { guarantee: { guarantee_type, details } }: StoredLease,
  money: Money,
  words: TemplateWords,
): string {
  const name = words.guarantees[guarantee_type || 'none'];
  return guarantee_type === 'bail' && details.value ? `${name} ${words.bailOf} ${money(details.value)}` : name;
}

/** "por 3 anos, de 01/03/2026 a 28/02/2029" */
function termOf({ duration, duration_type, start_at, end_at }: StoredLease, words: TemplateWords): string {
  const [one, many] = words.units[duration_type as keyof TemplateWords['units']] ?? words.units.month;
  return words.term(`${duration} ${duration === 1 ? one : many}`, writeDay(start_at, words), writeDay(end_at, words));
}

const dueDayOf = ({ due_day }: { due_day: string }, words: TemplateWords): string =>
  due_day === LAST_DAY ? words.lastDay : words.dueDay(String(due_day));

/** Subscriptions have a monthly price. In a sale, `monthly_value` is only an installment. */
const priceOf = ({ contract_type, monthly_value, value }: StoredContract): number =>
  contract_type === 'monthly_signature' ? monthly_value || value : value;

/** "com reajuste a cada doze meses pelo IGP-M" */
function readjustmentOf({ annual_readjustment: { db_id, name } }: StoredLease, words: TemplateWords): Values {
  if (db_id === null) return { 'locacao.reajuste_anual': words.notReadjusted };
  return { 'locacao.reajuste_anual': words.readjusted(name), 'locacao.indice': name };
}

/** The rent and how it is paid. A missing rent stays as a field, so that the sender sees it. */
function rentOf(lease: StoredLease, money: Money, words: TemplateWords): Values {
  const rent = money(withPresentRent(lease).value);
  const named = rent || '{{locacao.aluguel}}';
  const terms = { 'locacao.aluguel': rent, ...readjustmentOf(lease, words) };
  // A stay has one price for all its days, and no due day in each month.
  if (lease.lease_type === 'vacation_rental') return { ...terms, 'locacao.pagamento': words.forStay(named) };
  const day = dueDayOf(lease, words);
  const monthly = words.monthly(named, terms['locacao.reajuste_anual'] ?? '', day);
  return { ...terms, 'locacao.vencimento': day, 'locacao.pagamento': monthly };
}

/** "com multa de 10% e juros de 0,033% ao dia" */
function lateTermsOf(lease: StoredLease, words: TemplateWords): string {
  const written = (percent: number): string => percent.toLocaleString(words.language, { maximumFractionDigits: 4 });
  const { fine_percent_late_payment: fine, interest_percent_late_payment: interest } = lease;
  const charges = [
    ...(lease.fine_charge && fine ? [words.fine(written(fine))] : []),
    ...(lease.interest_charge && interest ? [words.interest(written(interest))] : []),
  ];
  return charges.length ? words.charged(listed(charges, words)) : words.notCharged;
}

/** The next readjustment if its month has begun, or else the one of the last month. */
function newRentOf(lease: StoredLease): Readjustment | undefined {
  const [today, next] = [agencyDay(), nextReadjustment(lease)];
  if (next && firstOfMonth(next) <= today) return readjustmentOn(lease, next);
  return lease.readjustments.findLast(({ day }) => day > addMonths(today, -1));
}

interface Named {
  lease?: StoredLease | undefined;
  contract?: StoredContract | undefined;
  visit?: StoredItem | undefined;
}

/** The linked lease, contract and visit, if the user may read them. */
export function namedAgreements(services: Services, call: Caller, link: TextTemplateTransformLink): Named {
  const { database } = call;
  const reads = allows(levelOn(call.rules, 'lease_management'), 'read');
  const visit = link.visit && calendarRecords(services).get(database, link.visit.db_id);
  return {
    lease: reads && link.lease ? leaseRecords(services).get(database, link.lease.db_id) : undefined,
    contract: reads && link.contract ? contractRecords(services).get(database, link.contract.db_id) : undefined,
    visit: visit && allows(levelOnItem(call, visit), 'read') ? visit : undefined,
  };
}

/** Of several, a guess would tell tenants the rent of another home. The fields stay until the user names the home. */
export const onlyOne = <T>(found: readonly T[]): T | undefined => (found.length === 1 ? found[0] : undefined);

/** Field values from the linked agreements, or else from the contact's running one and next visit. */
export function agreementValues(
  services: Services,
  call: Caller,
  contact: number | undefined,
  property: number | undefined,
  named: Named,
  words: TemplateWords,
): Values {
  const { database } = call;
  const who = contact ? String(contact) : undefined;
  const reads = allows(levelOn(call.rules, 'lease_management'), 'read');
  const about = property ? { property } : {};
  const leases =
    reads && (who || property)
      ? leaseRecords(services).all(database, { over: false, ...about, ...(who && { tenants: { has: who } }) })
      : [];
  const lease = named.lease ?? onlyOne(leases.filter(({ status }) => status === 'active')) ?? onlyOne(leases);
  const contracts =
    reads && who ? contractRecords(services).all(database, { status: RUNNING, contacts: { has: who } }) : [];
  const contract = named.contract ?? onlyOne(contracts);
  const now = new Date().toISOString();
  const visits = contact
    ? calendarRecords(services).all(database, { kind: 'visit', open: true, contact, start: { from: now } }, ['start'])
    : [];
  const visit = named.visit ?? visits.find((item) => allows(levelOnItem(call, item), 'read'));
  const money = moneyOrBlank(agencyMoney(services, database, words.language));
  const newRent = lease && newRentOf(lease);
  const places = visit
    ? propertiesFor(
        services,
        call,
        visit.properties.map(({ id }) => id),
      )
    : [];
  const place =
    visit?.location?.address ??
    places.map((one) => [addressLine(one), one.neighborhood].filter(Boolean).join(', ')).find(Boolean);
  // The visitor's clock shows the time at the place.
  const when = visit && spanOf(visit, zoneOfPlace(services, database, visit));
  const invoices =
    contact && allows(levelOn(call.rules, 'invoices'), 'read')
      ? invoiceRecords(services).all(database, { status: OPEN, payer: contact }, ['due'])
      : [];
  // The contact's oldest open invoice, for the named home if there is one.
  const home = named.lease?.property_id ?? property;
  const invoice = invoices.find(({ property_id }) => home && property_id === home) ?? invoices[0];
  return {
    ...(newRent && { 'locacao.novo_aluguel': money(newRent.to), 'locacao.reajuste': writeDay(newRent.day, words) }),
    ...(lease && {
      'locacao.codigo': lease.code,
      ...rentOf(lease, money, words),
      'locacao.atraso': lateTermsOf(lease, words),
      'locacao.inicio': writeDay(lease.start_at, words),
      // A lease that was ended earlier keeps its agreed term in `end_at`.
      'locacao.fim': writeDay(lease.termination.move_out_date ?? lease.end_at, words),
      'locacao.garantia': guaranteeOf(lease, money, words),
      'locacao.prazo': termOf(lease, words),
      // Templates write "months" after this field, so a term in days has no value.
      ...(lease.duration_type !== 'day' && {
        'locacao.duracao': String(lease.duration * (lease.duration_type === 'year' ? 12 : 1)),
      }),
    }),
    ...(contract && {
      'contrato.codigo': contract.code,
      'contrato.valor': money(priceOf(contract)),
      'contrato.vencimento': dueDayOf(contract, words),
      'contrato.inicio': writeDay(contract.start_at, words),
    }),
    ...(invoice && {
      'fatura.valor': money(openOn(invoice, agencyDay()).open),
      'fatura.vencimento': writeDay(invoice.due_date, words),
      'fatura.endereco': ownAddress + documentAddress(services, database, invoice),
    }),
    ...(place && { 'visita.endereco': place }),
    ...(when && {
      'visita.data': writeDate(when.first, words.weekday, words),
      ...(!visit.all_day && { 'visita.hora': when.from }),
    }),
  };
}
