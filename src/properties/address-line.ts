import type { Property } from './property';

type Unit = Pick<Property, 'property_block' | 'property_unity'> & Partial<Pick<Property, 'property_type'>>;
type Home = Unit & Pick<Property, 'address_complement'>;

/** "Rua Harmonia, 120 - Apto. 31"; empty when the user may not see it. */
export const addressLine = (
  place: Partial<Record<'address' | 'address_complement', string | null>> | null | undefined,
): string => (place?.address ? [place.address, place.address_complement].filter(Boolean).join(' - ') : '');

const FLAT = /apart|cobertura|flat|kiti?net|quitinete|loft|penthouse|st[uú]dio/i;

/** The complement of an address that names the unit: "Bloco B - Apto. 81", "Bloco B", "Apto. 81" or "Unidade 81". */
export function unitComplement(home: Unit, word?: string): string {
  const { property_block: block, property_unity: unit, property_type: type = '' } = home;
  const before = word ?? (block || FLAT.test(type) ? 'Apto.' : 'Unidade');
  return [block && `Bloco ${block}`, unit && `${before} ${unit}`.trim()].filter(Boolean).join(' - ');
}

/** The word before the unit's number in a complement, such as "Conj." or "Casa". */
function wordOf({ address_complement, property_unity: unit }: Home): string | undefined {
  const text = ` ${address_complement}`;
  return unit && text.endsWith(` ${unit}`)
    ? text
        .slice(0, -unit.length - 1)
        .split(' ')
        .at(-1)
    : undefined;
}

/**
 * The complement after a change of block, unit or type. If it was empty or only named the unit, it follows; any other was
 * typed and stays. `before` is the home when the user entered the field.
 */
export function followUnit(now: Unit, before: Home): string {
  const { address_complement: complement } = before;
  const isSameUnit = now.property_block === before.property_block && now.property_unity === before.property_unity;
  if (complement ? complement === unitComplement(before) : !isSameUnit) return unitComplement(now);
  const word = wordOf(before);
  return word !== undefined && complement === unitComplement(before, word) ? unitComplement(now, word) : complement;
}
