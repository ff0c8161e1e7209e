/*
 * Registers the REST routes for reports and connects them to the functions that check, run, export
 * and share reports. Routes with a report id first fetch the record through requestedReport or
 * changeableReport, and stored records pass through shown before they reach the client. Creating,
 * changing and removing a report each end in keepRevision, which gets the state before, the state
 * after, or both. The same area object also hands the reports of one user to another, does the
 * work due each minute and writes the demo data.
 */
import { allAppointmentKinds, appointmentKinds } from '#calendar/appointment-kinds';
import { hasProperties } from '#core/agency/has-properties';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { LocalArea, Services } from '#local/services';
import { keepRevision } from '#local/timeline/revisions';
import { registerHandOverStep } from '#local/users/hand-over';
import { memberOf, staffOf } from '#local/users/user-records';
import type { Report, ReportGroups, ReportStructure } from '#reports/report';
import type { OfferLetterRequest, ReportQuestion } from '#reports/report-view';
import type { UserPerformanceReport } from '#reports/user-performance';
import { registerDashboard } from './home/dashboard.ts';
import { writeDemoDashboard } from './demo/demo-dashboard.ts';
import { writeDemoReports } from './demo/demo-reports.ts';
import { writeOfferLetter } from './files/offer-letter.ts';
import { performancesOf } from './home/performance.ts';
import { inLanguage } from './files/report-words.ts';
import { handOver, readerOf, sendDueReports, writeReportFile } from './files/report-exports.ts';
import { registerReportLinks, revokeLinks, tellOfEndedLinks } from './report-links.ts';
import { handedOn, reportRecords, type StoredReport } from './report-records.ts';
import { changeableReport, mayChange, requestedReport } from './report-rights.ts';
import { contentOf } from './report-saving.ts';
import { letReportsFollow } from './renamed.ts';
import { registerReportRevisions } from './revised-reports.ts';
import { askedIn } from './results/finance-report.ts';
import { mayRead, runReport, structuresFor } from './results/run-report.ts';

/**
 * Partial, since a change may send just the fields it replaces; changeReport takes the others from
 * the stored report.
 */
interface Sent {
  report?: Partial<Report>;
}

export const reports: LocalArea = {
  register(services) {
    const { api } = services;
    api.get('/reports/structures', {}, (call) =>
      hasProperties(call.agency.account_type) ? structuresFor(call) : withoutProperties(structuresFor(call)),
    );
    api.get('/reports', {}, (call) => listReports(services, call));
    api.post<Sent>('/reports', {}, (call) => createReport(services, call));
    api.get('/report/:id', {}, (call) => shown(call, requestedReport(services, call)));
    api.post<Sent>('/report/:id', {}, (call) => changeReport(services, call));
    api.delete('/report/:id', {}, (call) => removeReport(services, call));
    api.get('/report/:id/view', {}, (call) =>
      runReport(services, inLanguage(call, call.request), requestedReport(services, call), askedIn(call.request)),
    );
    api.post<ReportQuestion>('/report/:id/export', {}, (call) => exportReport(services, call));
    registerReportLinks(services);

    api.post<Partial<OfferLetterRequest>>('/reports/offer-letter', { area: 'property', needs: 'read' }, (call) => {
      writeOfferLetter(services, inLanguage(call, call.request), call.body);
      return {};
    });
    api.get('/user/:uid/performance', {}, (call) => performanceOfUser(services, call));
    api.get('/users/performance', {}, (call) => {
      // Comes before the figures are computed, as the answer covers the whole staff and not just
      // the caller.
      requireAllDeals(call);
      return performancesOf(services, call, staffOf(services, call.database));
    });
    registerDashboard(services);

    letReportsFollow(services);
    registerReportRevisions(services);
    registerHandOverStep(services, 'reports', ({ database, from, to }) => {
      const records = reportRecords(services);
      // Collected in full before the first update; the length then tells the hand-over how many
      // reports moved.
      const own = records.all(database).filter((report) => report.created_by === from);
      for (const report of own) records.update(database, report.db_id, handedOn(report, to));
      return own.length;
    });
  },

  everyMinute: (services) => {
    sendDueReports(services);
    tellOfEndedLinks(services);
  },

  demo(services, agency, book) {
    writeDemoReports(services, agency, book);
    writeDemoDashboard(services, agency, book);
  },
};

/** Agencies of services keep no properties. */
const NOT_FOR_SAAS = ['property', 'leases'];
const OF_HOMES: readonly string[] = allAppointmentKinds().filter((kind) => appointmentKinds[kind].needsProperties);
/**
 * Matches 'property_type' and 'interest' but not a plain 'property', because the underscore
 * belongs to the prefix.
 */
const isOfHomes = (field: string): boolean => field.startsWith('property_') || field === 'interest';
/**
 * Builds new structures and leaves those from structuresFor unchanged. Values in OF_HOMES are
 * taken out of each remaining filter, whatever its field. Just the four keys named here are
 * copied, so a key added to ReportStructure must be added here as well.
 */
const withoutProperties = (structures: ReportStructure[]): ReportStructure[] =>
  structures
    .filter(({ source }) => !NOT_FOR_SAAS.includes(source))
    .map(({ source, fields, filters, groups }) => ({
      source,
      fields: fields.filter(({ name }) => !isOfHomes(name)),
      filters: filters
        .filter(({ field }) => !isOfHomes(field))
        .map((filter) => ({ ...filter, values: filter.values.filter((value) => !OF_HOMES.includes(value)) })),
      groups: groups.filter(({ name }) => !isOfHomes(name)),
    }));

function shown(call: Call, report: StoredReport): Report {
  // These fields stay on the server. changeReport depends on that too: it lays the request over
  // the shown report and sets the owner and the sending times itself.
  const { code: _code, created_by: _by, created_at: _at, sent_at: _sent, sent_as: _as, ...own } = report;
  return { ...own, db_id: String(report.db_id), editable: mayChange(call, report) };
}

function listReports(services: Services, call: Call): ReportGroups {
  const groups: ReportGroups = {};
  // A source gets its key with the first report the user may read, so a source without one is
  // absent from the answer instead of having an empty list.
  for (const report of reportRecords(services).all(call.database, {}, ['source', 'title']))
    if (mayRead(call, report.source)) (groups[report.source] ??= { reports: [] }).reports.push(shown(call, report));
  return groups;
}

function createReport(services: Services, { database, user, rules, body }: Call<Sent>): { db_id: string } {
  // Also used as sent_at, although nothing has been sent yet, so that a schedule counts from the
  // creation of the report.
  const now = new Date().toISOString();
  const content = contentOf(body.report, structuresFor({ rules }));
  const after = reportRecords(services).insert(database, {
    ...content,
    created_by: user.uid,
    created_at: now,
    sent_at: now,
  });
  keepRevision(services, database, { kind: 'report', id: after.db_id, after, by: user.uid });
  return { db_id: String(after.db_id) };
}

/**
 * Lays the sent fields over the stored report and runs the whole through contentOf again, so a
 * request with nothing but a new title still yields complete content.
 */
function changeReport(services: Services, call: Call<Sent>): { db_id: string } {
  const { database, user } = call;
  const before = changeableReport(services, call);
  const content = contentOf({ ...shown(call, before), ...call.body.report }, structuresFor(call));
  // A new schedule starts now: times that have already passed are not made up for.
  const isNewlySent =
    JSON.stringify(content.schedule) !== JSON.stringify(before.schedule) ||
    (!before.recipients.length && content.recipients.length > 0);
  // A report is sent with its owner's rights, which a user may have lost.
  const owner = readerOf(services, database, before.created_by);
  // If the owner is gone or may no longer read the source, the user who makes the change becomes
  // the owner.
  const created_by = owner && mayRead(owner, before.source) ? before.created_by : user.uid;
  // sent_as is part of the update only if the editing user owns the report, be it from before or
  // by taking it over. sent_at is reset for a different schedule or for the first recipients;
  // going from one recipient to two leaves it alone.
  const after = reportRecords(services).update(database, before.db_id, {
    ...content,
    created_by,
    ...(created_by === user.uid && { sent_as: created_by }),
    ...(isNewlySent && { sent_at: new Date().toISOString() }),
  });
  keepRevision(services, database, { kind: 'report', id: before.db_id, before, after, by: user.uid });
  return { db_id: String(before.db_id) };
}

function removeReport(services: Services, call: Call): object {
  const { database, user } = call;
  const before = changeableReport(services, call);
  // Done while the record still exists, so that no link outlives its report.
  revokeLinks(services, before);
  reportRecords(services).remove(database, before.db_id);
  keepRevision(services, database, { kind: 'report', id: before.db_id, before, by: user.uid });
  return {};
}

function exportReport(services: Services, call: Call<ReportQuestion>): object {
  const report = requestedReport(services, call);
  const { format, ...asked } = call.body;
  // The declared type does not bind what a client sends, so the format is checked before a file is
  // written.
  if (format !== 'pdf' && format !== 'csv') refuse(400, 'Invalid format');
  const reader = inLanguage(call, call.request);
  const url = writeReportFile(services, reader, report, format, asked);
  // The client gets an empty answer; the file's address travels through handOver, with a different
  // name for a PDF, which is opened, than for a CSV, which is downloaded.
  handOver(services, reader, report.title, url, format === 'pdf' ? 'open_report' : 'download_report');
  return {};
}

/** Users who may see all deals may also see the figures of other users. */
function requireAllDeals({ rules }: Call): void {
  if (!rules.admin && !allows(rules.deal?.other, 'read')) refuse(403, 'notPermitted');
}

/**
 * Users need no extra right for their own figures. performancesOf works on a list, so the member
 * goes in as a list of one, and the result is undefined if nothing comes back for them.
 */
function performanceOfUser(services: Services, call: Call): UserPerformanceReport | undefined {
  const member = memberOf(services, call);
  if (member.uid !== call.user.uid) requireAllDeals(call);
  return performancesOf(services, call, [member])[0];
}
