import { renamedInReport } from './renamed.ts';
import type { Services } from '#local/services';
import { keepRevision, registerRevisedRecords } from '#local/timeline/revisions';
import { successorOf } from '#local/users/hand-over';
import { handedOn, reportRecords, type StoredReport } from './report-records.ts';

/**
 * Administrators can view and restore earlier definitions of reports. Restoring one doesn't restore its public link.
 */
export function registerReportRevisions(services: Services): void {
  const records = reportRecords(services);
  registerRevisedRecords<StoredReport>(services, 'report', {
    title: (report) => report.title,
    columns: ({ code, title, source }) => ({ code, title, type: `report_source_${source}` }),
    show: (_, { code: _code, created_by: _by, created_at: _at, sent_at: _sent, sent_as: _as, ...report }) => ({
      ...report,
      db_id: String(report.db_id),
      editable: false,
    }),
    renamed: (state, renaming) => renamedInReport(services, state, renaming),
    restore: ({ database, user }, state) => {
      const before = records.get(database, state.db_id);
      // Only the content is restored. The report stays with its current owner.
      const { created_by, sent_as } = before ?? {
        ...state,
        ...handedOn(state, successorOf(services, database, state.created_by)),
      };
      // The schedule starts now: what it missed while the report was deleted isn't sent.
      const sent_at = new Date().toISOString();
      const after = records.putBack(database, { ...state, created_by, sent_as, sent_at });
      keepRevision(services, database, { kind: 'report', id: after.db_id, before, after, by: user.uid });
      return { type: 'report', details: { report_key: String(after.db_id) } };
    },
  });
}
