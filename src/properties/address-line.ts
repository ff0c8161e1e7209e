import type { Property } from './property';

type Unit = Pick<Property, 'property_block' | 'property_unity'>;

/** "Rua Harmonia, 120 - Apto. 31"; empty when the user may not see it. */
export const addressLine = ({
  address,
  address_complement,
}: Partial<Record<'address' | 'address_complement', string | null>>): string =>
  address ? [address, address_complement].filter(Boolean).join(' - ') : '';

/** The words before the number of a unit, as the copies of a property have them. */
const KINDS = ['Apto.', 'Casa', 'Lote'];

/** The complement of an address that names the unit: "Bloco B - Apto. 81", "Bloco B" or "Apto. 81". */
export const unitComplement = ({ property_block: block, property_unity: unit }: Unit, kind = 'Apto.'): string =>
  [block && `Bloco ${block}`, unit && `${kind} ${unit}`].filter(Boolean).join(' - ');

/** The complement after a change of block or unit. Undefined if it says more than these, because the user wrote it. */
export function followUnit(complement: string, before: Unit, now: Unit): string | undefined {
  if (!complement) return unitComplement(now);
  const kind = KINDS.find((one) => unitComplement(before, one) === complement);
  return kind && unitComplement(now, kind);
}
