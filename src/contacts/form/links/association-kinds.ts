import { hasProperties } from '#core/agency/has-properties';
import type { ContactKind } from '../../contact-enums';

/** How two people belong together, as the records name it. */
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

/** The kinds that a contact's links can be of. In agencies that sell services an organization has no access to the digital agency. */
export function associationKinds(accountType: string, type: ContactKind): string[] {
  const withoutAccess = !hasProperties(accountType) && type === 'organization';
  return [...BY_CONTRACT.slice(withoutAccess ? 1 : 0), ...FAMILY_AND_WORK];
}
