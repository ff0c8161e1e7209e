import { foldAccents } from '#core/texts/fold-accents';
import { differ } from '#core/utils/differ';
import type { Services } from '#local/services';
import { followsNames, type Renaming } from '#local/settings/renames';
import { reportRecords, type StoredReport } from './report-records.ts';

/** The filters whose words are names of these lists. */
const FILTERED: Record<string, string> = {
  media_source: 'media_source',
  contact_tag: 'tags',
  property_type: 'property_type',
  neighborhood: 'neighborhood',
};

/** What a saved report takes up of a renaming. */
export function renamedInReport({ filters }: StoredReport, { kind, from, to }: Renaming): Partial<StoredReport> {
  const isNamed = ({ field, value }: StoredReport['filters'][number]): boolean =>
    field === FILTERED[kind] && foldAccents(value.trim()) === foldAccents(from);
  return { filters: filters.map((filter) => (isNamed(filter) ? { ...filter, value: to } : filter)) };
}

/** Saved reports find records by such names, so a new one reaches them. */
export function letReportsFollow(services: Services): void {
  const records = reportRecords(services);
  followsNames(services, (renaming) => {
    for (const report of records.all(renaming.database)) {
      const changes = renamedInReport(report, renaming);
      if (differ(changes.filters, report.filters)) records.update(renaming.database, report.db_id, changes);
    }
  });
}
