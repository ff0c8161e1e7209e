/*
 * Answers one administrator endpoint with made-up automation scenarios. The asker's contact data
 * comes from the user and the agency's parameters, and only one agency gets a team and scenarios
 * on top of it.
 */
import type { MakeScenarios } from '#integrations/make.service';
import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';

const SCENARIOS = [
  'Novo lead do site na planilha de plantão',
  'Aviso de proposta no grupo da diretoria',
  'Aniversariantes da semana por e-mail',
];

/** Simulates the automation platform. The larger demo agency has a team there; the others can request one. */
export function registerMake(services: Services): void {
  const { api, documents } = services;
  api.get('/integration/make', { admin: true }, ({ database, user }): MakeScenarios & { simulated: true } => {
    // New agencies may lack these parameters, so the defaults keep the answer complete with empty
    // texts.
    const { real_estate_data = {}, namespace_administrator = '' } = agencyParameters(services, database);
    const asker = {
      user_phone: user.phones?.[0]?.number ?? '',
      user_name: user.fullname,
      real_estate_name: real_estate_data.trade_mark ?? '',
    };
    // An empty list without a team id is the answer for agencies that have no team yet.
    if (database !== 'serra-azul') return { ...asker, scenarios: [], simulated: true };
    const owner = documents.get<UserProfile>('usersProfile', namespace_administrator);
    // The last reset is the first day of the current UTC month: on 2026-03-15 the first 8
    // characters '2026-03-' give 2026-03-01T03:00.
    return {
      ...asker,
      team_id: '48213',
      user_admnistrator: { name: owner?.fullname ?? '', email: owner?.email ?? '' },
      last_reset_operations: `${new Date().toISOString().slice(0, 8)}01T03:00:00.000Z`,
      operations_total: 1284,
      scenarios: SCENARIOS.map((name, i) => ({
        id: 900 + i,
        name,
        active: i < 2,
        url: `https://automacoes.exemplo/48213/scenarios/${900 + i}`,
      })),
      simulated: true,
    };
  });
}
