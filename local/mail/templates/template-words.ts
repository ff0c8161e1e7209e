import { formatDate } from '#core/dates/date-format';
import type { GuaranteeType } from '#leases/lease-enums';
import type { Money } from '#local/settings/agency-money';

type Forms = readonly [man: string, woman: string, unknown: string, many: string, women: string];

const pt = {
  language: 'pt-BR',
  today: "d 'de' MMMM 'de' yyyy",
  day: 'dd/MM/yyyy',
  weekday: "EEEE, d 'de' MMMM",
  roles: {
    owners: ['Locador', 'Locadora', 'Locador(a)', 'Locadores', 'Locadoras'],
    tenants: ['Locatário', 'Locatária', 'Locatário(a)', 'Locatários', 'Locatárias'],
    guarantors: ['Fiador', 'Fiadora', 'Fiador(a)', 'Fiadores', 'Fiadoras'],
  } as Record<'owners' | 'tenants' | 'guarantors', Forms>,
  data: { cpf: 'CPF', cnpj: 'CNPJ', address: 'endereço', representative: 'representante' },
  livesAt: 'residente em',
  basedAt: 'com sede em',
  representedBy: 'representada por',
  missing: (what: string, whose: string): string => `${what} de ${whose}`,
  units: { day: ['dia', 'dias'], month: ['mês', 'meses'], year: ['ano', 'anos'] },
  term: (length: string, start: string, end: string): string => `por ${length}, de ${start} a ${end}`,
  dueDay: (day: string): string => day,
  lastDay: 'último',
  readjusted: (index: string): string => `com reajuste a cada doze meses pelo ${index}`,
  notReadjusted: 'sem reajuste anual',
  monthly: (rent: string, readjusted: string, day: string): string =>
    `de ${rent} por mês, ${readjusted}, e vence no dia ${day} de cada mês`,
  forStay: (rent: string): string => `de ${rent} por toda a estadia`,
  fine: (percent: string): string => `multa de ${percent}%`,
  interest: (percent: string): string => `juros de ${percent}% ao dia`,
  charged: (charges: string): string => `com ${charges}`,
  notCharged: 'sem multa nem juros',
  bailOf: 'de',
  or: ' ou ',
  sponsoredBy: 'com fiança de',
  guarantees: {
    guarantor: 'com fiador',
    bail: 'com caução',
    surety_bond: 'com seguro-fiança',
    migra_surety_bond: 'com seguro-fiança',
    bond_application: 'com título de capitalização',
    credpago: 'com fiança de empresa garantidora',
    kavori: 'com fiança de empresa garantidora',
    none: 'sem garantia',
  } as Record<GuaranteeType, string>,
};

const same = (one: string): Forms => [one, one, one, `${one}s`, `${one}s`];
const ordinal = (day: string): string =>
  day + (/^([23]?1)$/.test(day) ? 'st' : /^2?2$/.test(day) ? 'nd' : /^2?3$/.test(day) ? 'rd' : 'th');

const en: typeof pt = {
  language: 'en',
  today: 'MMMM d, yyyy',
  // American readers would take "01/03/2026" for January 3.
  day: 'MMMM d, yyyy',
  weekday: 'EEEE, MMMM d',
  roles: { owners: same('Landlord'), tenants: same('Tenant'), guarantors: same('Guarantor') },
  data: { cpf: 'CPF', cnpj: 'CNPJ', address: 'address', representative: 'representative' },
  livesAt: 'living at',
  basedAt: 'based at',
  representedBy: 'represented by',
  missing: (what, whose) => `${what} of ${whose}`,
  units: { day: ['day', 'days'], month: ['month', 'months'], year: ['year', 'years'] },
  term: (length, start, end) => `for ${length}, from ${start} to ${end}`,
  dueDay: ordinal,
  lastDay: 'last day',
  readjusted: (index) => `readjusted every twelve months by the ${index}`,
  notReadjusted: 'without a yearly readjustment',
  monthly: (rent, readjusted, day) => `${rent} a month, ${readjusted}, and is due on the ${day} of each month`,
  forStay: (rent) => `${rent} for the whole stay`,
  fine: (percent) => `a fine of ${percent}%`,
  interest: (percent) => `interest of ${percent}% a day`,
  charged: (charges) => `with ${charges}`,
  notCharged: 'without a fine or interest',
  bailOf: 'of',
  or: ' or ',
  sponsoredBy: 'with the guarantee of',
  guarantees: {
    guarantor: 'with a guarantor',
    bail: 'with a deposit',
    surety_bond: 'with a surety bond',
    migra_surety_bond: 'with a surety bond',
    bond_application: 'with a capitalization bond',
    credpago: 'with the guarantee of a surety company',
    kavori: 'with the guarantee of a surety company',
    none: 'without a guarantee',
  },
};

export type TemplateWords = typeof pt;
export type Role = keyof TemplateWords['roles'];

/** The words for filled-in fields, in the language of the template. */
export const wordsIn = (language: string): TemplateWords => (language.startsWith('en') ? en : pt);

/** Empty for a missing amount, instead of "R$ 0,00". */
export const moneyOrBlank =
  (money: Money) =>
  (amount: number | null | undefined): string =>
    amount ? money(amount) : '';

export const writeDate = (value: string | Date, pattern: string, { language }: TemplateWords): string =>
  formatDate(value, pattern, { language, timeZone: 'America/Sao_Paulo' });
/** Accepts days, and the instants at which stays begin. */
export const writeDay = (value: string, words: TemplateWords): string => writeDate(value, words.day, words);

export function listed(names: readonly string[], { language }: TemplateWords): string {
  return new Intl.ListFormat(language, { type: 'conjunction' }).format(names);
}
