import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { RealEstate } from '#core/agency/real-estate';
import { refuse } from '#local/refusal';
import type { LocalArea } from '#local/services';
import { states } from './states.ts';

export const settings: LocalArea = {
  register({ api, documents }) {
    const parameters = (database: string): AgencyParameters => documents.get<AgencyParameters>('parameters', database) ?? { database };

    api.get('/parameters', {}, ({ database }) => parameters(database));
    // Exactly the groups that are sent are replaced.
    api.post<AgencyParameters>('/parameters', { admin: true }, ({ database, body }) => {
      documents.set('parameters', database, { ...parameters(database), ...body, database });
      return {};
    });

    api.get('/real-estate', {}, ({ database }) => parameters(database).real_estate_data ?? {});
    api.get(
      '/real-estate/:database',
      {},
      ({ params }) => documents.get<AgencyParameters>('parameters', params['database']!)?.real_estate_data ?? refuse(404, 'Not found'),
    );
    api.post<{ real_estate_data: RealEstate }>('/real-estate', { admin: true }, ({ database, body }) => {
      documents.set('parameters', database, { ...parameters(database), real_estate_data: body.real_estate_data });
      return { db_key: database };
    });

    api.get('/states', {}, () => states);
  },

  demo({ documents }, { database, administrator, realEstate }) {
    const record: AgencyParameters = {
      database,
      namespace_administrator: administrator,
      real_estate_data: realEstate,
      codes: [{ code_type: 'property', auto_generate: true }],
    };
    documents.set('parameters', database, record);
  },
};
