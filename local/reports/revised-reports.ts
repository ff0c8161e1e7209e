import { renamedInReport } from './renamed.ts';
import type { Services } from '#local/services';
import { keepRevision, revises } from '#local/timeline/revisions';
import { successorOf } from '#local/users/hand-over';
import { reportRecords, type StoredReport } from './report-records.ts';

/** The definitions of reports can be looked at as they were, and brought back. A public link doesn't come back with them. */
export function revisesReports(services: Services): void {
  const records = reportRecords(services);
  revises<StoredReport>(services, 'report', {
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
      // The content comes back, the report stays with the user who owns it now.
      const { created_by, sent_as } = before ?? {
        created_by: successorOf(services, database, state.created_by),
        sent_as: state.sent_as ?? state.created_by,
      };
      // The schedule starts now: what it missed while the report was deleted isn't sent.
      const sent_at = new Date().toISOString();
      const after = records.putBack(database, { ...state, created_by, sent_as, sent_at });
      keepRevision(services, database, { kind: 'report', id: after.db_id, before, after, by: user.uid });
      return { type: 'report', details: { report_key: String(after.db_id) } };
    },
  });
}
