import { formatDate } from '#core/dates/date-format';
import { levelOnItem } from '#calendar/calendar-levels';
import type { GuaranteeType } from '#leases/lease-enums';
import { calendarRecords, type StoredItem } from '#local/calendar/calendar-records';
import { contractRecords, RUNNING, type StoredContract } from '#local/contracts/contract-records';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyMoney } from '#local/settings/agency-money';
import type { TextTemplateTransformLink } from '#mail/text-template';
import type { Values } from './template-fields.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

const inBrazil = { language: 'pt-BR', timeZone: 'America/Sao_Paulo' };
const day = (value: string): string => formatDate(value.slice(0, 10), 'dd/MM/yyyy', inBrazil);

const BOND = 'com seguro-fiança';
const FIRM = 'com fiança de empresa garantidora';
const GUARANTEES: Record<GuaranteeType, string> = {
  guarantor: 'com fiador',
  bail: 'com caução',
  surety_bond: BOND,
  migra_surety_bond: BOND,
  bond_application: 'com título de capitalização',
  credpago: FIRM,
  kavori: FIRM,
  none: 'sem garantia',
};

/** "com caução de R$ 9.000,00" */
function guaranteeOf(
  { guarantee: { guarantee_type, details } }: StoredLease,
  money: (value: number) => string,
): string {
  const words = GUARANTEES[guarantee_type || 'none'];
  return guarantee_type === 'bail' && details.value ? `${words} de ${money(details.value)}` : words;
}

interface Named {
  lease?: StoredLease | undefined;
  contract?: StoredContract | undefined;
  visit?: StoredItem | undefined;
}

/** The lease, contract and visit that a text is written for, as far as the user may read them. */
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

/** What has been agreed with a contact: what is named, else the running lease or contract, and the next visit. */
export function agreementValues(
  services: Services,
  call: Caller,
  contact: number | undefined,
  property: number | undefined,
  named: Named,
): Values {
  const { database } = call;
  const who = contact ? String(contact) : undefined;
  const reads = allows(levelOn(call.rules, 'lease_management'), 'read');
  const about = property ? { property } : {};
  const lease =
    named.lease ??
    (reads && (who || property)
      ? leaseRecords(services).all(database, { over: false, ...about, ...(who && { tenants: { has: who } }) })[0]
      : undefined);
  const contract =
    named.contract ??
    (reads && who
      ? contractRecords(services).all(database, { status: RUNNING, contacts: { has: who } })[0]
      : undefined);
  const now = new Date().toISOString();
  const visits = contact
    ? calendarRecords(services).all(database, { kind: 'visit', open: true, contact, start: { from: now } }, ['start'])
    : [];
  const visit = named.visit ?? visits.find((item) => allows(levelOnItem(call, item), 'read'));
  const money = agencyMoney(services, database);
  return {
    ...(lease && {
      'locacao.codigo': lease.code,
      'locacao.aluguel': money(lease.value ?? 0),
      'locacao.vencimento': String(lease.due_day),
      'locacao.inicio': day(lease.start_at),
      'locacao.fim': day(lease.end_at),
      'locacao.garantia': guaranteeOf(lease, money),
      // Texts count it in months, and a stay is counted in days.
      ...(lease.lease_type !== 'vacation_rental' && { 'locacao.duracao': String(lease.duration) }),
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
