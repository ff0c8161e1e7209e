import type { PropertyFinality } from '#settings/property-type';
import type { Property, PropertyStage } from '../../property';
import type { PropertyMeasureUnit } from '../../property-answers';

/** Only these are measured in anything but square metres. */
export function hasMeasureChoice(finality: string): boolean {
  return finality === 'commercial' || finality === 'rural';
}

/** What another finality brings with it. */
export function withFinality(finality: PropertyFinality): Partial<Property> {
  return { finality, property_type: '', ...(!hasMeasureChoice(finality) && { measure_type: 'M²' }) };
}

/** The record's measure where the agency's language knows it, else the usual one. */
export function knownMeasure(measures: readonly PropertyMeasureUnit[], initials: string): string {
  if (measures.some((measure) => measure.initials === initials)) return initials;
  return measures.findLast((measure) => ['M²', 'Sqft'].includes(measure.initials))?.initials ?? initials;
}

/** An area that is still empty takes the other one. */
export function bindAreasValues({ area, useful_area }: Property, typed: 'area' | 'useful_area'): Partial<Property> {
  if (typed === 'area') return area && !useful_area ? { useful_area: area } : {};
  return useful_area && !area ? { area: useful_area } : {};
}

/** The latest first. What is still being built may be finished in the years to come. */
export function createMenuYears(stage: PropertyStage, thisYear: number): string[] {
  const latest = stage === 'pre_launch' || stage === 'in_construction' ? thisYear + 10 : thisYear;
  return Array.from({ length: latest - 1699 }, (_, i) => String(latest - i));
}
