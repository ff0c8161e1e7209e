import type { Report } from '#reports/report';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

export interface StoredReport extends Stored, Omit<Report, 'db_id' | 'editable'> {
  /** The uid of who made it. */
  created_by: string;
  created_at: string;
  /**
   * The user whose rights decide what recipients see, once the report has been handed over. The new owner's when they
   * save it.
   */
  sent_as?: string;
  /** When it was last sent to its recipients; before the first time, when its schedule was set. */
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
 * Gives a report to another user. Scheduled e-mails keep the rights of the previous owner, so recipients never see more
 * than before.
 */
export function handedOn(
  { created_by, sent_as = created_by }: StoredReport,
  to: string,
): Pick<StoredReport, 'created_by' | 'sent_as'> {
  return to === created_by ? { created_by } : { created_by: to, sent_as };
}

/** A public link to a report. It is opened without a sign-in, so the token also leads to the agency. */
export interface StoredReportLink extends Stored {
  token: string;
  database: string;
  report: number;
  by: string;
  /** Set when the report's new owner was told that the link has ended. */
  told?: boolean;
}

/** Links are found without knowing their agency, so all of them are stored under this name. */
export const EVERYWHERE = '*';

export const reportLinks = openOnce<StoredReportLink>({
  name: 'report_link',
  columns: { token: (link) => link.token, report: (link) => link.report },
  orders: [['token'], ['report']],
});
