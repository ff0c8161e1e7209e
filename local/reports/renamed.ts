import { foldAccents } from '#core/texts/fold-accents';
import { propertyRecords } from '#local/properties/property-records';
import { renamedInProperty } from '#local/properties/renamed';
import type { Services } from '#local/services';
import { registerRenames, type Renaming } from '#local/settings/renames';
import { reportRecords, type StoredReport } from './report-records.ts';

/** By kind of renamed entry: the report field that holds its name. */
const FILTERED: Record<string, string> = {
  media_source: 'media_source',
  contact_tag: 'tags',
  property_type: 'property_type',
  neighborhood: 'neighborhood',
};

/** Other properties may keep the old name: a neighborhood of another city, or a type with another use. */
function isStillUsed(services: Services, renaming: Renaming): boolean {
  const { database, kind, from } = renaming;
  const where = { property_type: { type: from }, neighborhood: { neighborhood: foldAccents(from) } }[kind];
  const named = where ? propertyRecords(services).all(database, where) : [];
  return named.some((property) => !Object.keys(renamedInProperty(property, renaming)).length);
}

/** The changes of a saved report after a name that it filters by was changed. */
export function renamedInReport(
  services: Services,
  { filters }: StoredReport,
  renaming: Renaming,
): Partial<StoredReport> {
  const { kind, from, to } = renaming;
  const isNamed = ({ field, value }: StoredReport['filters'][number]): boolean =>
    field === FILTERED[kind] && foldAccents(value.trim()) === foldAccents(from);
  if (!filters.some(isNamed) || isStillUsed(services, renaming)) return {};
  return { filters: filters.map((filter) => (isNamed(filter) ? { ...filter, value: to } : filter)) };
}

/** Saved reports filter by name, so they are updated when one is renamed. */
export function letReportsFollow(services: Services): void {
  const records = reportRecords(services);
  registerRenames(services, (renaming) => {
    for (const report of records.all(renaming.database)) {
      const changes = renamedInReport(services, report, renaming);
      if (changes.filters) records.update(renaming.database, report.db_id, changes);
    }
  });
}
