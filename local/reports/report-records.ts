import type { Report } from '#reports/report';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

export interface StoredReport extends Stored, Omit<Report, 'db_id' | 'editable'> {
  /** The uid of who made it. */
  created_by: string;
  created_at: string;
  /** With whose rights it is sent, where its maker has handed it on; its new owner's after they have saved it. */
  sent_as?: string;
  /** When it was last sent to its recipients; before that, when its schedule was set. */
  sent_at: string;
}

export const reportRecords = openOnce<StoredReport>({
  name: 'report',
  columns: {
    source: (report) => report.source,
    title: (report) => report.title.toLowerCase(),
    sent: (report) => !!report.schedule && !!report.recipients.length,
  },
  orders: [['source', 'title']],
});

/**
 * Gives a report to another user. Links, and reports that are sent, keep the rights of who made them, so that outsiders
 * see no more than before.
 */
export function handedOn(
  { created_by, sent_as = created_by }: StoredReport,
  to: string,
): Pick<StoredReport, 'created_by' | 'sent_as'> {
  return to === created_by ? { created_by } : { created_by: to, sent_as };
}

/** A public link: who has shared which report. The token names the agency, too, since nobody is signed in. */
export interface StoredReportLink extends Stored {
  token: string;
  database: string;
  report: number;
  by: string;
}

/** The links of all agencies stand together under this name. */
export const EVERYWHERE = '*';

export const reportLinks = openOnce<StoredReportLink>({
  name: 'report_link',
  columns: { token: (link) => link.token, report: (link) => link.report },
  orders: [['token'], ['report']],
});
