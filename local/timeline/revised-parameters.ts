import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';
import { keepRevision, revises } from './revisions.ts';

export function revisesParameters(services: Services): void {
  revises<AgencyParameters>(services, 'parameters', {
    title: (parameters) => parameters.real_estate_data?.trade_mark ?? '',
    columns: () => ({}),
    show: (_, parameters) => parameters,
    restore: ({ database, user }, state) => {
      const before = agencyParameters(services, database);
      // Who owns the agency is no setting.
      const after = { ...state, database, namespace_administrator: before.namespace_administrator };
      services.documents.set('parameters', database, after);
      keepRevision(services, database, { kind: 'parameters', id: database, before, after, by: user.uid });
      return { type: 'parameters', details: {} };
    },
  });
}
