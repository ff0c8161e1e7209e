import type { KeyPart, TextKey } from '#core/language/key-part';
import type { SmartListEntry } from '#widgets/smart-lists/smart-list-catalog.service';

const described = (filter: TextKey & KeyPart<'', '_description'>): SmartListEntry => ({
  filter,
  name: filter,
  description: `${filter}_description`,
});

/** The lists that the server can select, in the order of the menu. */
export const leaseSmartLists: readonly SmartListEntry[] = [
  described('actives_except_vacation_rental'),
  described('calendar_lease_vacation'),
  { filter: 'all', name: 'all', count: 'count_lease_digital_real_estate' },
  described('checklist_pending_items'),
  described('with_annual_readjustment'),
  described('without_annual_readjustment'),
  described('leases_to_finish'),
  described('guarantee_to_expire'),
  described('guarantee_late'),
  described('insurance_and_additional_to_expire'),
  described('insurance_and_additional_late'),
];

/** Lists with a range of days that the user chooses. */
export const rangedLeaseLists: readonly string[] = [
  'with_annual_readjustment',
  'leases_to_finish',
  'guarantee_to_expire',
  'insurance_and_additional_to_expire',
];
