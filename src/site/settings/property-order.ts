import type { SiteParameters } from '#core/agency/agency-parameters';

/** An order in which visitors can sort properties. */
export interface PropertyOrderOption {
  /** Written by the agency, and shown to visitors. */
  name: string;
  /** The field that the site sorts by. */
  value: string;
  default: boolean;
  active: boolean;
  order: 'asc' | 'desc';
  /** Starts at 1, among the offered orders. */
  position: number;
}

export interface PropertyOrders {
  /** Always offered, and always first. */
  default: PropertyOrderOption;
  /** The other offered orders. */
  active: PropertyOrderOption[];
  inactive: PropertyOrderOption[];
}

const usual: readonly [portuguese: string, english: string, value: string, order: 'asc' | 'desc'][] = [
  ['Mais recentes', 'Newest', 'created_at', 'desc'],
  ['Menor preço', 'Lowest price', 'min_value', 'asc'],
  ['Maior preço', 'Highest price', 'max_value', 'desc'],
  ['Menor área', 'Smallest area', 'min_area', 'asc'],
  ['Maior área', 'Largest area', 'max_area', 'desc'],
];

/**
 * The agency's orders by position. Agencies that have never changed them have the default ones, in the agency's
 * language.
 */
export function propertyOrdersOf(site: SiteParameters | undefined, language = 'pt-BR'): PropertyOrders {
  const inEnglish = language.startsWith('en');
  const kept = site?.['property_order'] as PropertyOrderOption[] | undefined;
  const options = kept?.length
    ? [...kept].sort((a, b) => a.position - b.position)
    : usual.map(([portuguese, english, value, order], i) => {
        const name = inEnglish ? english : portuguese;
        return { name, value, order, default: i === 0, active: true, position: i + 1 };
      });
  const first = options.find((option) => option.default) ?? options.find((option) => option.active) ?? options[0]!;
  return arranged(
    first,
    options.filter((option) => option !== first),
  );
}

/** Makes another option the first. The previous one is still offered. */
export function withDefault(
  { default: before, active, inactive }: PropertyOrders,
  chosen: PropertyOrderOption,
): PropertyOrders {
  const others = [before, ...active, ...inactive].filter((option) => option.value !== chosen.value);
  return arranged(chosen, others);
}

/** Adds an option to the offered ones, or removes it. */
export function withOffered(
  { default: first, active, inactive }: PropertyOrders,
  chosen: PropertyOrderOption,
  offered: boolean,
): PropertyOrders {
  const others = [...active, ...inactive].filter((option) => option.value !== chosen.value);
  return chosen.value === first.value
    ? { default: first, active, inactive }
    : arranged(first, [...others, { ...chosen, active: offered }]);
}

/** Moves one of the offered options after the first one. Both indexes start at 0 there. */
export function withMoved(
  { default: first, active, inactive }: PropertyOrders,
  from: number,
  to: number,
): PropertyOrders {
  const moved = active[from];
  return moved
    ? arranged(first, [...active.toSpliced(from, 1).toSpliced(to, 0, moved), ...inactive])
    : { default: first, active, inactive };
}

/** The site's parameters with these orders, for `ParametersService.updateParameters`. */
export function withPropertyOrders(
  site: SiteParameters | undefined,
  { default: first, active, inactive }: PropertyOrders,
): SiteParameters {
  return { ...site, property_order: [first, ...active, ...inactive] };
}

function arranged(first: PropertyOrderOption, others: readonly PropertyOrderOption[]): PropertyOrders {
  const active = others.filter((option) => option.active);
  const inactive = others.filter((option) => !option.active);
  const placed = [first, ...active, ...inactive].map((option, i) => ({
    ...option,
    default: i === 0,
    active: i === 0 || option.active,
    position: i + 1,
  }));
  return { default: placed[0]!, active: placed.slice(1, active.length + 1), inactive: placed.slice(active.length + 1) };
}
