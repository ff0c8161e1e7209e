import type { Property } from './property';

type Unit = Pick<Property, 'property_block' | 'property_unity'>;
type Home = Unit & Pick<Property, 'address_complement'>;

/** "Rua Harmonia, 120 - Apto. 31"; empty when the user may not see it. */
export const addressLine = (
  place: Partial<Record<'address' | 'address_complement', string | null>> | null | undefined,
): string => (place?.address ? [place.address, place.address_complement].filter(Boolean).join(' - ') : '');

/** The complement of an address that names the unit: "Bloco B - Apto. 81", "Bloco B" or "Apto. 81". */
export const unitComplement = ({ property_block: block, property_unity: unit }: Unit, word = 'Apto.'): string =>
  [block && `Bloco ${block}`, unit && `${word} ${unit}`.trim()].filter(Boolean).join(' - ');

/** The word before the unit's number in a complement, such as "Conj." or "Casa". */
function wordOf(complement: string, unit: string): string | undefined {
  const text = ` ${complement}`;
  return unit && text.endsWith(` ${unit}`)
    ? text
        .slice(0, -unit.length - 1)
        .split(' ')
        .at(-1)
    : undefined;
}

/**
 * The complement after an edit. If it was empty or only named block and unit, it follows their change; any other was typed
 * and stays. `opened` is the home before all edits: it has the word before the number while the number is typed again.
 */
export function followUnit(now: Home, before: Unit, opened: Home): string {
  const { address_complement: complement } = now;
  if (now.property_block === before.property_block && now.property_unity === before.property_unity) return complement;
  const word = wordOf(complement, before.property_unity) ?? wordOf(opened.address_complement, opened.property_unity);
  return !complement || complement === unitComplement(before, word) ? unitComplement(now, word) : complement;
}
