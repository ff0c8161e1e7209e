import { randomBytes } from 'node:crypto';
import { hasProperties } from '#core/agency/has-properties';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { LocalArea } from '#local/services';
import { agencyCurrency } from '#local/settings/agency-money';
import { keepRevision } from '#local/timeline/revisions';
import { handsOver } from '#local/users/hand-over';
import { memberOf, staffOf } from '#local/users/user-records';
import type { Report, ReportGroups, ReportOutline, ReportStructure } from '#reports/report';
import { isDateField } from '#reports/report-filter';
import type { OfferLetterRequest, ReportQuestion } from '#reports/report-view';
import { registerDashboard } from './home/dashboard.ts';
import { writeDemoDashboard } from './demo/demo-dashboard.ts';
import { writeDemoReports } from './demo/demo-reports.ts';
import { writeOfferLetter } from './files/offer-letter.ts';
import { performancesOf } from './home/performance.ts';
import { inLanguage } from './files/report-words.ts';
import { handOver, readerOf, sendDueReports, writeReportFile } from './files/report-exports.ts';
import { EVERYWHERE, handedOn, reportLinks, reportRecords, type StoredReport } from './report-records.ts';
import { contentOf } from './report-saving.ts';
import { letReportsFollow } from './renamed.ts';
import { revisesReports } from './revised-reports.ts';
import type { Reader } from './sources/report-source.ts';
import { mayRead, runReport, structuresFor } from './results/run-report.ts';

type Caller = Pick<Call, 'user' | 'rules'>;
type Asking = Caller & Pick<Call, 'database' | 'params'>;

const mayChange = ({ user, rules }: Caller, report: StoredReport): boolean =>
  rules.admin === true || report.created_by === user.uid;

/** Users who may see all deals may also see the figures of other users. */
function requireAllDeals({ rules }: Caller): void {
  if (!rules.admin && !allows(rules.deal?.other, 'read')) refuse(403, 'notPermitted');
}

function shown(call: Caller, report: StoredReport): Report {
  const { code: _code, created_by: _by, created_at: _at, sent_at: _sent, sent_as: _as, ...own } = report;
  return { ...own, db_id: String(report.db_id), editable: mayChange(call, report) };
}

/** Agencies of services keep no properties. */
const NOT_FOR_SAAS = ['property', 'leases'];
const isOfHomes = (field: string): boolean => field.startsWith('property_') || field === 'interest';
const withoutProperties = (structures: ReportStructure[]): ReportStructure[] =>
  structures
    .filter(({ source }) => !NOT_FOR_SAAS.includes(source))
    .map(({ source, fields, filters, groups }) => ({
      source,
      fields: fields.filter(({ name }) => !isOfHomes(name)),
      filters: filters
        .filter(({ field }) => !isOfHomes(field))
        .map((filter) => ({ ...filter, values: filter.values.filter((value) => value !== 'visit') })),
      groups: groups.filter(({ name }) => !isOfHomes(name)),
    }));

export const reports: LocalArea = {
  register(services) {
    const { api } = services;
    const records = reportRecords(services);
    const links = reportLinks(services);
    letReportsFollow(services);

    const found = (call: Asking): StoredReport => {
      const report = records.get(call.database, call.params['id'] ?? '') ?? refuse(404, 'reportNotFound');
      return mayRead(call, report.source) ? report : refuse(403, 'notPermitted');
    };
    const own = (call: Asking): StoredReport => {
      const report = found(call);
      return mayChange(call, report) ? report : refuse(403, 'notPermitted');
    };
    /** A link stops working when the user who shared it leaves the agency. */
    const linkOf = (report: StoredReport): string | undefined =>
      links.all(EVERYWHERE, { report: report.db_id }).find((link) => readerOf(services, link.database, link.by))?.token;
    const revoke = (report: StoredReport): void => {
      for (const link of links.all(EVERYWHERE, { report: report.db_id })) links.remove(EVERYWHERE, link.db_id);
    };
    const address = ({ request }: Call, report: StoredReport, token: string): string =>
      `${request.protocol}://${request.host}/#/reports/${report.db_id}/${token}`;

    api.get('/reports/structures', {}, (call) =>
      hasProperties(call.agency.account_type) ? structuresFor(call) : withoutProperties(structuresFor(call)),
    );
    api.get('/reports', {}, (call): ReportGroups => {
      const groups: ReportGroups = {};
      for (const report of records.all(call.database, {}, ['source', 'title']))
        if (mayRead(call, report.source)) (groups[report.source] ??= { reports: [] }).reports.push(shown(call, report));
      return groups;
    });
    api.post<{ report?: Partial<Report> }>('/reports', {}, ({ database, user, rules, body }) => {
      const now = new Date().toISOString();
      const content = contentOf(body.report, structuresFor({ rules }));
      const after = records.insert(database, { ...content, created_by: user.uid, created_at: now, sent_at: now });
      keepRevision(services, database, { kind: 'report', id: after.db_id, after, by: user.uid });
      return { db_id: String(after.db_id) };
    });
    api.get('/report/:id', {}, (call) => shown(call, found(call)));
    api.post<{ report?: Partial<Report> }>('/report/:id', {}, (call) => {
      const report = own(call);
      const content = contentOf({ ...shown(call, report), ...call.body.report }, structuresFor(call));
      // A new schedule starts now: times that have already passed are not made up for.
      const newly =
        JSON.stringify(content.schedule) !== JSON.stringify(report.schedule) ||
        (!report.recipients.length && content.recipients.length > 0);
      // A report is sent with its owner's rights, and a user who has left the agency has none.
      const created_by = readerOf(services, call.database, report.created_by) ? report.created_by : call.user.uid;
      const after = records.update(call.database, report.db_id, {
        ...content,
        created_by,
        ...(created_by === call.user.uid && { sent_as: created_by }),
        ...(newly && { sent_at: new Date().toISOString() }),
      });
      keepRevision(services, call.database, {
        kind: 'report',
        id: report.db_id,
        before: report,
        after,
        by: call.user.uid,
      });
      return { db_id: String(report.db_id) };
    });
    api.delete('/report/:id', {}, (call) => {
      const report = own(call);
      revoke(report);
      records.remove(call.database, report.db_id);
      keepRevision(services, call.database, { kind: 'report', id: report.db_id, before: report, by: call.user.uid });
      return {};
    });

    api.get('/report/:id/view', {}, (call) =>
      runReport(services, inLanguage(call, call.request), found(call), call.query),
    );
    api.post<ReportQuestion>('/report/:id/export', {}, (call) => {
      const report = found(call);
      const { format, ...asked } = call.body;
      if (format !== 'pdf' && format !== 'csv') refuse(400, 'Invalid format');
      const reader = inLanguage(call, call.request);
      handOver(
        services,
        reader,
        report.title,
        writeReportFile(services, reader, report, format, asked),
        format === 'pdf' ? 'open_report' : 'download_report',
      );
      return {};
    });

    // The link shows what its creator may see, so only users who may change the report get its address.
    api.get('/report/:id/link', {}, (call) => {
      const report = own(call);
      const token = linkOf(report);
      return token ? { link: address(call, report, token) } : {};
    });
    api.post('/report/:id/link', {}, (call) => {
      const report = own(call);
      const token = linkOf(report) ?? randomBytes(24).toString('base64url');
      if (!linkOf(report)) {
        revoke(report);
        links.insert(EVERYWHERE, { token, database: call.database, report: report.db_id, by: call.user.uid });
      }
      return { link: address(call, report, token) };
    });
    api.delete('/report/:id/link', {}, (call) => {
      revoke(own(call));
      return {};
    });
    // The link opens the report with the current rights of the user who shared it.
    const linked = (params: Call['params']): [StoredReport, Reader] => {
      const link = links.all(EVERYWHERE, { token: params['token'] ?? '' })[0];
      const report = link && String(link.report) === params['id'] ? records.get(link.database, link.report) : undefined;
      const reader = link && readerOf(services, link.database, link.by);
      return report && reader && mayRead(reader, report.source) ? [report, reader] : refuse(404, 'reportNotFound');
    };
    api.public('GET', '/reports/:id/view/:token', ({ params, query, request }) => {
      const [report, { user, ...sharer }] = linked(params);
      const { regional_settings: _theirs, ...anybody } = user;
      return runReport(services, inLanguage({ ...sharer, user: anybody }, request), report, query, true);
    });
    api.public('GET', '/reports/:id/view/:token/outline', ({ params }): ReportOutline => {
      const [{ title, source, fields, filters, group_by }, { database }] = linked(params);
      const currency = agencyCurrency(services, database);
      const dates = filters.filter(({ field }) => isDateField(field));
      return { title, source, fields, filters: dates, group_by, editable: false, currency };
    });

    api.post<Partial<OfferLetterRequest>>('/reports/offer-letter', { area: 'property', needs: 'read' }, (call) => {
      writeOfferLetter(services, inLanguage(call, call.request), call.body);
      return {};
    });
    api.get('/user/:uid/performance', {}, (call) => {
      const member = memberOf(services, call);
      if (member.uid !== call.user.uid) requireAllDeals(call);
      return performancesOf(services, call, [member])[0];
    });
    api.get('/users/performance', {}, (call) => {
      requireAllDeals(call);
      return performancesOf(services, call, staffOf(services, call.database));
    });
    registerDashboard(services);
    revisesReports(services);
    handsOver(services, 'reports', ({ database, from, to }) => {
      const own = records.all(database).filter((report) => report.created_by === from);
      for (const report of own) records.update(database, report.db_id, handedOn(report, to));
      return own.length;
    });
  },

  everyMinute: (services) => sendDueReports(services),

  demo(services, agency, book) {
    writeDemoReports(services, agency, book);
    writeDemoDashboard(services, agency, book);
  },
};
