import { hasProperties } from '#core/agency/has-properties';
import type { ContactKind } from '../../contact-enums';

/** These values are stored in records and translated for display. */
const FAMILY_AND_WORK = [
  'Cônjuge',
  'Companheiro(a)',
  'Pai',
  'Mãe',
  'Filho(a)',
  'Irmão(ã)',
  'Sócio',
  'Funcionário(a)',
  'Amigo(a)',
];
const BY_CONTRACT = ['access_digital_real_estate', 'partner', 'representative', 'attorney'];

/**
 * The relationships to choose from. Agencies of the type "saas" offer organizations no access to the digital agency.
 */
export function associationKinds(accountType: string, type: ContactKind): string[] {
  const withoutAccess = !hasProperties(accountType) && type === 'organization';
  return [...BY_CONTRACT.slice(withoutAccess ? 1 : 0), ...FAMILY_AND_WORK];
}
