/*
 * Holds the filter values, form modes and summary of users that the screens for rules share.
 */
import type { UserSelection } from '#core/user/user-team';
import { byName } from '#core/user/users.service';
import { isPicked } from '#widgets/users/user-selection';
import type { DealRotationFilter } from '../deal-rotation';

/**
 * The object gives the values and the type of the same name allows just those numbers.
 */
export const DealRotationFormMode = { New: 0, Edit: 1, Duplicate: 2 } as const;
export type DealRotationFormMode = (typeof DealRotationFormMode)[keyof typeof DealRotationFormMode];

/**
 * An empty value sets no limit.
 */
export const ALL_ROTATIONS: DealRotationFilter = { type: '', active: '' };

export const dealRotationTypeList = [
  { name: 'all', reference: '' },
  { name: 'only_deals_rotation', reference: 'rotation' },
  { name: 'only_deals_redistribution', reference: 'redistribution' },
] as const;
export const dealRotationStatusList = [
  { name: 'all', reference: '' },
  { name: 'active', reference: 'true' },
  { name: 'inactive', reference: 'false' },
] as const;

/** The names of the rule's users: "Ana, Bruno and Carla". */
export function usersSummary(users: readonly UserSelection[], translate: (words: string) => string): string {
  // Users marked for deletion are left out. Names are translated before sorting, so the order fits
  // what is shown.
  const named = users.filter(isPicked).map(({ fullname = '' }) => ({ fullname: translate(fullname) }));
  const names = byName(named).map(({ fullname }) => fullname);
  // Without the filter, a single name would get a leading "and", because the part before the last
  // name is empty.
  return [names.slice(0, -1).join(', '), names.at(-1)].filter(Boolean).join(` ${translate('and')} `);
}
