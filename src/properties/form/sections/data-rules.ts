import type { PropertyFinality } from '#settings/property-type';
import type { Property, PropertyStage } from '../../property';
import type { PropertyMeasureUnit } from '../../property-answers';

/** Whether the area may have another unit than square metres. */
export function hasMeasureChoice(finality: string): boolean {
  return finality === 'commercial' || finality === 'rural';
}

/** The fields that change with the finality. */
export function withFinality(finality: PropertyFinality): Partial<Property> {
  return { finality, property_type: '', ...(!hasMeasureChoice(finality) && { measure_type: 'M²' }) };
}

/** The record's unit of area if it exists in the agency's language, otherwise the usual one there. */
export function knownMeasure(measures: readonly PropertyMeasureUnit[], initials: string): string {
  if (measures.some((measure) => measure.initials === initials)) return initials;
  return measures.findLast((measure) => ['M²', 'Sqft'].includes(measure.initials))?.initials ?? initials;
}

/** Copies a typed area to the other one if that is empty. */
export function bindAreasValues({ area, useful_area }: Property, typed: 'area' | 'useful_area'): Partial<Property> {
  if (typed === 'area') return area && !useful_area ? { useful_area: area } : {};
  return useful_area && !area ? { area: useful_area } : {};
}

/** The years to choose from, the latest first. Unfinished buildings may have a future year. */
export function createMenuYears(stage: PropertyStage, thisYear: number): string[] {
  const latest = stage === 'pre_launch' || stage === 'in_construction' ? thisYear + 10 : thisYear;
  return Array.from({ length: latest - 1699 }, (_, i) => String(latest - i));
}
