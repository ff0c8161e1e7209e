import { randomUUID } from 'node:crypto';
import {
  addDays,
  addMonths,
  type Day,
  daysBetween,
  firstOfMonth,
  lastOfMonth,
  partsOf,
  readDay,
  weekdayOf,
} from '#core/dates/day';
import { clockAt, instantOf } from '#core/dates/instant';
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import { zoneOf } from '#local/calendar/clocks';
import { notify } from '#local/notifications/notifications';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyLanguage } from '#local/settings/parameters';
import { Hook } from '#local/store/hook';
import { accountIn, formerAddresses, rulesIn } from '#local/users/user-records';
import { toSiteUrlText } from '#properties/site-url';
import { isFinanceSource, type ReportSchedule } from '#reports/report';
import { questionOf, type ReportBasis, type ReportChoices, savedChoices } from '#reports/view/report-question';
import type { FinanceAsked } from '../results/finance-report.ts';
import { headingsFor } from './report-headings.ts';
import { reportRecords, type StoredReport } from '../report-records.ts';
import type { Reader } from '../sources/report-source.ts';
import { sheetOf, toCsv } from './report-file.ts';
import { toPdf } from './report-pdf.ts';
import { mayRead, runReport } from '../results/run-report.ts';

/** The user with their current rights; undefined when they no longer work in the agency. */
export function readerOf(services: Pick<Services, 'documents'>, database: string, uid: string): Reader | undefined {
  const user = services.documents.get<UserProfile>('usersProfile', uid);
  return user && accountIn(user, database)?.active
    ? { user, database, rules: rulesIn(services, user, database) }
    : undefined;
}

/** Stores the result as a file and returns its address, which contains a random key. */
export function writeReportFile(
  services: Services,
  reader: Reader,
  report: StoredReport,
  format: 'pdf' | 'csv',
  asked: FinanceAsked,
): string {
  const heading = headingsFor(reader.user);
  const view = runReport(services, reader, report, asked);
  const sheet = view
    ? sheetOf(view, heading, asked['group']?.toString())
    : { title: report.title, columns: report.fields, rows: [] };
  // Browsers take the name of a download from the end of its address.
  const name = `${toSiteUrlText(report.title) || 'kavori'}.${format}`;
  const path = `reports/${reader.database}/${randomUUID()}/${name}`;
  if (format === 'csv') return services.files.put(path, 'text/csv; charset=utf-8', toCsv(sheet, heading));
  const language = reader.user.regional_settings?.language ?? 'pt-BR';
  const money = agencyMoney(services, reader.database, language);
  const period = [asked['start_at'], asked['end_at']].flatMap((day) => readDay(day?.toString()) ?? []);
  return services.files.put(path, 'application/pdf', toPdf(sheet, period, { language, money, heading }));
}

/** Notifies the user that the requested file is ready. */
export function handOver(
  services: Services,
  { database, user }: Reader,
  title: string,
  url: string,
  action: 'open_report' | 'download_report',
): void {
  const english = user.regional_settings?.language.startsWith('en');
  notify(services, database, user.uid, {
    type: 'system',
    action,
    title,
    description: english ? 'Your file is ready.' : 'Seu arquivo está pronto.',
    url,
  });
}

/** Sends a report to its recipients by e-mail. Set by the mail area. */
export const mailsReports = new Hook<
  (database: string, letter: { by: string; to: string[]; subject: string; url: string }) => void
>();

/** The latest time, up to `now`, at which the schedule was due. */
export function lastDue({ freq, week_day, day, month, hour }: ReportSchedule, now: Date, zone: string): Date {
  const today = clockAt(now, zone).day;
  const inMonth = (first: Day): Day => {
    const last = lastOfMonth(first);
    return day > partsOf(last).day ? last : addDays(first, day - 1);
  };
  const before = (turn: number): Day => {
    if (freq === 'daily') return addDays(today, -turn);
    if (freq === 'weekly') return addDays(today, -((weekdayOf(today) - week_day + 7) % 7) - 7 * turn);
    if (freq === 'monthly') return inMonth(addMonths(firstOfMonth(today), -turn));
    return inMonth(`${partsOf(today).year - turn}-${String(month).padStart(2, '0')}-01`);
  };
  const due = instantOf(before(0), hour, zone);
  return due <= now ? due : instantOf(before(1), hour, zone);
}

/** Sends the reports that are due, but not to former colleagues. `sent_at` makes sure that each is sent once. */
export function sendDueReports(services: Services, now = new Date()): void {
  const send = mailsReports.get(services);
  if (!send) return;
  for (const { id: database } of services.documents.find('parameters'))
    services.db.forEach(reportRecords(services).all(database, { sent: true }), (report) => {
      const due = lastDue(report.schedule!, now, zoneOf(services, report.created_by)).toISOString();
      if (due <= report.sent_at) return;
      reportRecords(services).update(database, report.db_id, { sent_at: now.toISOString() });
      const former = formerAddresses(services, database);
      const to = report.recipients.filter((address) => !former.has(address));
      if (!to.length) return;
      const file = scheduledFile(services, database, report, now);
      if (!file)
        notify(services, database, report.created_by, {
          type: 'system',
          title: 'report_not_sent',
          description: escapeHtml(report.title),
        });
      else send(database, { ...file, to, subject: report.title });
    });
}

const DAYS_BETWEEN = { daily: 1, weekly: 7, monthly: 31, yearly: 366 };

/**
 * An e-mail covers the period that the report shows when it is opened. The first e-mail in a new period covers the one
 * before, which no other e-mail has covered to its end. From the middle of a period on, the new one counts. Reports on
 * money and on the days of appointments look ahead.
 */
export function mailedChoices(
  report: ReportBasis,
  { freq, hour }: Pick<ReportSchedule, 'freq' | 'hour'>,
  today: Day,
): ReportChoices {
  const shown = savedChoices(report, today);
  const [first, last] = shown.period;
  const passed = daysBetween(first, today) + parseInt(hour) / 24;
  const isNew = last >= today && passed < Math.min(DAYS_BETWEEN[freq], (daysBetween(first, last) + 1) / 2);
  const isAgenda =
    report.source === 'calendar' && report.filters.some(({ field }) => /^(initial|final)_date$/.test(field));
  const isPlanned = isAgenda || isFinanceSource(report.source);
  return isNew && !isPlanned ? savedChoices(report, addDays(first, -1)) : shown;
}

/** Writes the report with the rights of its author. Undefined if the author has left, or may no longer read it. */
function scheduledFile(
  services: Services,
  database: string,
  report: StoredReport,
  now: Date,
): { by: string; url: string } | undefined {
  const reader = readerOf(services, database, report.sent_as ?? report.created_by);
  if (!reader || !mayRead(reader, report.source)) return undefined;
  const language = agencyLanguage(services, database);
  const user = { ...reader.user, regional_settings: reader.user.regional_settings ?? { language, local: language } };
  const asked = questionOf(report.source, mailedChoices(report, report.schedule!, agencyDay(now)));
  return { by: user.uid, url: writeReportFile(services, { ...reader, user }, report, 'pdf', asked) };
}
