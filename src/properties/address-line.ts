import type { Property } from './property';

type Unit = Pick<Property, 'property_block' | 'property_unity'>;

/** "Rua Harmonia, 120 - Apto. 31"; empty when the user may not see it. */
export const addressLine = (
  place: Partial<Record<'address' | 'address_complement', string | null>> | null | undefined,
): string => (place?.address ? [place.address, place.address_complement].filter(Boolean).join(' - ') : '');

/** The complement of an address that names the unit: "Bloco B - Apto. 81", "Bloco B" or "Apto. 81". */
export const unitComplement = ({ property_block: block, property_unity: unit }: Unit, kind = 'Apto.'): string =>
  [block && `Bloco ${block}`, unit && `${kind} ${unit}`].filter(Boolean).join(' - ');

/** The complement after a change of block or unit. Undefined if it says more than these, because the user wrote it. */
export function followUnit(complement: string, before: Unit, now: Unit): string | undefined {
  if (!complement) return unitComplement(now);
  const { property_unity: unit } = before;
  // The word before the number, such as "Conj." or "Casa".
  const kind =
    unit && complement.endsWith(` ${unit}`) ? complement.split(' ').at(-1 - unit.split(' ').length) : undefined;
  return unitComplement(before, kind) === complement ? unitComplement(now, kind) : undefined;
}
