import { randomBytes } from 'node:crypto';
import { escapeHtml } from '#core/markup/escape-html';
import { notify } from '#local/notifications/notifications';
import { refuse } from '#local/refusal';
import type { Call, PublicCall } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyCurrency } from '#local/settings/agency-money';
import { isDateField } from '#reports/report-filter';
import type { ReportOutline } from '#reports/report';
import type { ReportView } from '#reports/report-view';
import { readerOf } from './files/report-exports.ts';
import { inLanguage } from './files/report-words.ts';
import { EVERYWHERE, reportLinks, reportRecords, type StoredReport } from './report-records.ts';
import { changeableReport } from './report-rights.ts';
import { askedIn } from './results/finance-report.ts';
import { mayRead, runReport } from './results/run-report.ts';
import type { Reader } from './sources/report-source.ts';

/** Lets users share a report by a public link, which opens it without a sign-in. */
export function registerReportLinks(services: Services): void {
  const { api } = services;
  // The link shows what its creator may see, so only users who may change the report get its address.
  api.get('/report/:id/link', {}, (call) => readLink(services, call));
  api.post('/report/:id/link', {}, (call) => createLink(services, call));
  api.delete('/report/:id/link', {}, (call) => {
    revokeLinks(services, changeableReport(services, call));
    return {};
  });
  api.public('GET', '/reports/:id/view/:token', (call) => viewShared(services, call));
  api.public('GET', '/reports/:id/view/:token/outline', (call) => outlineShared(services, call));
}

export function revokeLinks(services: Services, report: StoredReport): void {
  const links = reportLinks(services);
  for (const link of links.all(EVERYWHERE, { report: report.db_id })) links.remove(EVERYWHERE, link.db_id);
}

/** A link stops working when the user who shared it leaves the agency. */
const tokenOf = (services: Services, report: StoredReport): string | undefined =>
  reportLinks(services)
    .all(EVERYWHERE, { report: report.db_id })
    .find((link) => readerOf(services, link.database, link.by))?.token;

/** Notifies those who have received a report that the link of its former owner, who has left, shows it no more. */
export function tellOfEndedLinks(services: Services): void {
  const links = reportLinks(services);
  for (const { db_id, database, report: id, by, told } of links.all(EVERYWHERE)) {
    const report = reportRecords(services).get(database, id);
    if (told || !report || report.created_by === by || readerOf(services, database, by)) continue;
    links.update(EVERYWHERE, db_id, { told: true });
    notify(services, database, report.created_by, {
      type: 'system',
      title: 'received_report_unshared',
      description: escapeHtml(report.title),
    });
  }
}

const addressOf = ({ request }: Call, report: StoredReport, token: string): string =>
  `${request.protocol}://${request.host}/#/reports/${report.db_id}/${token}`;

function readLink(services: Services, call: Call): { link?: string } {
  const report = changeableReport(services, call);
  const token = tokenOf(services, report);
  return token ? { link: addressOf(call, report, token) } : {};
}

function createLink(services: Services, call: Call): { link: string } {
  const report = changeableReport(services, call);
  const known = tokenOf(services, report);
  if (known) return { link: addressOf(call, report, known) };
  revokeLinks(services, report);
  const token = randomBytes(24).toString('base64url');
  reportLinks(services).insert(EVERYWHERE, {
    token,
    database: call.database,
    report: report.db_id,
    by: call.user.uid,
  });
  return { link: addressOf(call, report, token) };
}

/** The report of a public link, with the current rights of the user who shared it. */
function sharedReport(services: Services, { params }: Pick<PublicCall, 'params'>): [StoredReport, Reader] {
  const link = reportLinks(services).all(EVERYWHERE, { token: params['token'] ?? '' })[0];
  const isNamed = link && String(link.report) === params['id'];
  const report = isNamed ? reportRecords(services).get(link.database, link.report) : undefined;
  const reader = link && readerOf(services, link.database, link.by);
  return report && reader && mayRead(reader, report.source) ? [report, reader] : refuse(404, 'reportNotFound');
}

function viewShared(services: Services, call: PublicCall): ReportView | null {
  const [report, { user, ...sharer }] = sharedReport(services, call);
  // Visitors read in their own language, not in that of the user who shared the report.
  const { regional_settings: _theirs, ...visitor } = user;
  return runReport(
    services,
    inLanguage({ ...sharer, user: visitor }, call.request),
    report,
    askedIn(call.request),
    true,
  );
}

function outlineShared(services: Services, call: PublicCall): ReportOutline {
  const [{ title, source, fields, filters, group_by }, { database }] = sharedReport(services, call);
  const currency = agencyCurrency(services, database);
  const dates = filters.filter(({ field }) => isDateField(field));
  return { title, source, fields, filters: dates, group_by, editable: false, currency };
}
