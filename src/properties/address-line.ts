import type { Property } from './property';

type Unit = Pick<Property, 'property_block' | 'property_unity'>;

/** "Rua Harmonia, 120 - Apto. 31"; empty when the user may not see it. */
export const addressLine = (
  place: Partial<Record<'address' | 'address_complement', string | null>> | null | undefined,
): string => (place?.address ? [place.address, place.address_complement].filter(Boolean).join(' - ') : '');

/** The complement of an address that names the unit: "Bloco B - Apto. 81", "Bloco B" or "Apto. 81". */
export const unitComplement = ({ property_block: block, property_unity: unit }: Unit): string =>
  [block && `Bloco ${block}`, unit && `Apto. ${unit}`].filter(Boolean).join(' - ');
