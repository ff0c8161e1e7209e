import type { AgencyParameters } from '#core/agency/agency-parameters';
import { hasProperties } from '#core/agency/has-properties';
import type { UserProfile } from '#core/user/user-profile';
import type { Integrations } from './integration';
import { fillIntegration, newENotas, newIntegrations } from './integration-defaults';
import type { IntegrationKind } from './integration-kinds';

/** The agency's integrations, followed by the ones that all agencies can have. */
export function withOfferedIntegrations(integrations: Integrations, parameters: AgencyParameters): Integrations {
  return {
    ...integrations,
    migraSeguros: integrations.migraSeguros ?? newIntegrations.migraSeguros,
    eNotas: integrations.eNotas ?? newENotas(parameters.real_estate_data),
    PJBank: integrations.PJBank ?? newIntegrations.PJBank,
  };
}

/** The insurer's contact is the agency's administrator, with the current data of their profile. */
export function withInsuranceOwner(integrations: Integrations, administrator: Partial<UserProfile>): Integrations {
  const { fullname = '', email = '', cpf = '' } = administrator;
  const migraSeguros = {
    ...fillIntegration('migraSeguros', integrations.migraSeguros),
    owner_name: fullname,
    owner_email: email,
    owner_cpf: cpf,
  };
  return { ...integrations, migraSeguros };
}

/** Integrations that agencies of the type "saas" don't need. */
const NOT_FOR_SAAS = new Set<IntegrationKind>([
  'credPago',
  'migraSeguros',
  'googleAnalytics',
  'googleMaps',
  'kavoriERP',
  'orulo',
  'devolusVistoria',
  'dwv',
  'openai',
]);

/** The kinds to list: first the active ones, then the others. */
export function separateIntegrations(
  integrations: Integrations,
  accountType: string,
): { active: IntegrationKind[]; inactive: IntegrationKind[] } {
  const kinds = (Object.keys(integrations) as IntegrationKind[]).filter(
    (kind) => hasProperties(accountType) || !NOT_FOR_SAAS.has(kind),
  );
  const isActive = (kind: IntegrationKind): boolean => integrations[kind]?.active === true;
  return { active: kinds.filter(isActive), inactive: kinds.filter((kind) => !isActive(kind)) };
}
