/*
 * Holds the rules for reserves as functions without state: the first period, taken days, faults
 * before saving, permissions and address texts. Periods are compared by whole days in the given
 * time zone. Stored reserves are first spread into a list of days, a period is tested against that
 * list, and the check for faults does this last. The permission checks build on one another, from
 * unlimited access down to a user's own reserves.
 */
import type { Contact } from '#contacts/contact';
import { addDays, type Day, isWithin } from '#core/dates/day';
import { clockAt, instantOf, readClock } from '#core/dates/instant';
import { NO_PICTURE } from '#core/files/picture-size';
import type { ParamsOf } from '#core/navigation/names';
import type { UserRules } from '#core/user/user-rules';
import { addressLine } from '#properties/address-line';
import type { PropertyCalendarItem } from '#properties/property-answers';
import type { Deal } from '../deal';
import { HOLDING, type PropertyReserve, type PropertyToReserve, type ReservedProperty } from '../property-reserve';

type Period = Pick<PropertyReserve, 'start' | 'end'>;

/** The initial period of a reserve: until the end of tomorrow, or for stays from this afternoon to tomorrow noon. */
export function defaultPeriod(finality: string, now: Date, timeZone?: string): Period {
  // Today has to be read in the time zone. At 01:30 UTC on the 11th it is still the 10th in São
  // Paulo, so tomorrow is the 11th there.
  const { day: today } = clockAt(now, timeZone);
  const at = (day: Day, time: string): string => instantOf(day, time, timeZone).toISOString();
  const tomorrow = addDays(today, 1);
  // The start is 14:00 even if that time has already passed today.
  if (finality === 'vacation_rental') return { start: at(today, '14:00'), end: at(tomorrow, '12:00') };
  return { start: now.toISOString(), end: at(tomorrow, '23:59') };
}

/**
 * Sets the id and the property together, so that they can't disagree. Without a property, or with
 * one that has no id, both become null, which also clears an earlier choice.
 */
export function ofProperty(given: PropertyToReserve | undefined): Pick<PropertyReserve, 'property_id' | 'property'> {
  if (!given?.db_id) return { property_id: null, property: null };
  const { code = '', address = '', address_complement = '', neighborhood = '', city = '', status = '' } = given;
  const property: ReservedProperty = {
    db_id: String(given.db_id),
    code,
    address,
    address_complement,
    neighborhood,
    city,
    status,
    image_url: given.cover_photo?.url || `./${NO_PICTURE}`,
    available_digital_real_estate: !!given.available_digital_real_estate,
    property_situation: given.property_situation ?? '',
  };
  // The id is a number here, but a text inside the nested property. Compare the two only after
  // converting one.
  return { property_id: Number(given.db_id), property };
}

type Held = Pick<PropertyCalendarItem, 'initial_date' | 'final_date'>;

/** The days on which a property is reserved, with the first and the last day of each reserve. */
export function unavailableDays(items: readonly Held[], timeZone?: string): Day[] {
  // A set, because reserves that share a day would otherwise list it twice.
  const days = new Set<Day>();
  for (const { initial_date, final_date } of items) {
    const [first, last] = [readClock(initial_date, timeZone)?.day, readClock(final_date, timeZone)?.day];
    // Both ends are included: a reserve from the 10th to the 12th adds three days. A reserve
    // without a readable first or last day adds none, and neither does one that ends before it
    // starts.
    for (let day = first; day && last && day <= last; day = addDays(day, 1)) days.add(day);
  }
  return [...days];
}

/**
 * Tests days, not hours. A period that starts on the evening of the 12th clashes with a reserve
 * that ends that morning. If a day of the period can't be read, there is no clash.
 */
export function clashes({ start, end }: Period, taken: readonly Day[], timeZone?: string): boolean {
  const [first, last] = [readClock(start, timeZone)?.day, readClock(end, timeZone)?.day];
  return !!first && !!last && taken.some((day) => isWithin(day, first, last));
}

/** The translation key of the first error that prevents saving. */
export function reserveFault(reserve: PropertyReserve, taken: readonly Day[], timeZone?: string): string | undefined {
  // The order matters, since only the first fault is returned. A deal and a value are demanded of
  // proposals alone.
  if (!reserve.property_id) return 'reserve_error_property';
  if (reserve.proposal && !reserve.deal_id) return 'reserve_error_deal';
  // A value of 0 counts as missing.
  if (reserve.proposal && !reserve.value) return 'reserve_error_valor';
  // The same instant for start and end passes this check.
  if (Date.parse(reserve.end) < Date.parse(reserve.start)) return 'reserve_error_date';
  return clashes(reserve, taken, timeZone) ? 'reserve_date_exists' : undefined;
}

export const holds = ({ status }: PropertyReserve): boolean => HOLDING.includes(status);

/** Administrators and users with full access to reserves have no limits, and may change all reserves. */
export const isUnbound = ({ admin, reserve }: UserRules): boolean => !!admin || reserve?.own === 'read_write_delete';

/**
 * Includes unbound users, whose access is a different value than 'read_write'.
 */
export const mayReserve = (rules: UserRules): boolean => isUnbound(rules) || rules.reserve?.own === 'read_write';

export function mayChangeReserve(rules: UserRules, uid: string | undefined, { user_id }: PropertyReserve): boolean {
  // A user with limits may change a reserve only if it is their own and they may reserve at all.
  return isUnbound(rules) || (mayReserve(rules) && user_id === uid);
}

/**
 * Uses days only for a whole number of them, otherwise hours rounded down: 2880 minutes are 2
 * days, 1500 are 25 hours and 90 are 1 hour. Zero gives 0 hours.
 */
export function inDaysOrHours(minutes: number): { count: number; unit: 'day' | 'hour' } {
  const days = minutes / 60 / 24;
  return days > 0 && Number.isInteger(days)
    ? { count: days, unit: 'day' }
    : { count: Math.floor(minutes / 60), unit: 'hour' };
}

export function latestFirst(reserves: readonly PropertyReserve[]): PropertyReserve[] {
  // `toSorted` returns a new array, so a list held by a signal keeps its order.
  return reserves.toSorted((a, b) => Date.parse(b.start) - Date.parse(a.start));
}

/** The address, or the neighborhood and city if the user may not see the address. */
export function addressOf(property: ReservedProperty | null): string {
  // Missing parts are filtered out before joining, so a city alone has no comma before it.
  return addressLine(property) || [property?.neighborhood, property?.city].filter(Boolean).join(', ');
}

/** "Rua Harmonia, 120, Apto. 31 - Pinheiros" */
export function placeOf(property: ReservedProperty): string {
  const { address, address_complement, neighborhood } = property;
  const line = [address, address_complement].filter(Boolean).join(', ');
  // A complement means little without its address, so in that case the whole text comes from
  // `addressOf`.
  return address ? [line, neighborhood].filter(Boolean).join(' - ') : addressOf(property);
}

/** The form's parameters for a reserve of a deal. */
export function reserveParamsOf(
  { db_id, interest, title, value }: Deal,
  contact: Contact | null,
): ParamsOf<'PropertyReserveFormComponent'> {
  // The deal must already be stored: the `!` only satisfies the type and doesn't check the id.
  return { contact, dealId: db_id!, dealInterest: interest, dealTitle: title, dealValue: value };
}
