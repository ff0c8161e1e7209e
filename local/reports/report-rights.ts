import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { reportRecords, type StoredReport } from './report-records.ts';
import { mayRead } from './results/run-report.ts';

type Caller = Pick<Call, 'user' | 'rules'>;
type Asking = Caller & Pick<Call, 'database' | 'params'>;

export const mayChange = ({ user, rules }: Caller, report: StoredReport): boolean =>
  rules.admin === true || report.created_by === user.uid;

/** The report that a request names, if the user may read it. */
export function requestedReport(services: Services, call: Asking): StoredReport {
  const report = reportRecords(services).get(call.database, call.params['id'] ?? '') ?? refuse(404, 'reportNotFound');
  return mayRead(call, report.source) ? report : refuse(403, 'notPermitted');
}

/** The report that a request names, if the user may change it. */
export function changeableReport(services: Services, call: Asking): StoredReport {
  const report = requestedReport(services, call);
  return mayChange(call, report) ? report : refuse(403, 'notPermitted');
}
