/** The partner services. Screens pass these numbers as parameters. */
export const IntegrationTypeEnum = {
  devolusVistoria: 0,
  googleAnalytics: 1,
  googleMaps: 2,
  kavoriERP: 3,
  mailChimp: 4,
  PJBank: 5,
  credPago: 6,
  migraSeguros: 7,
  d4sign: 8,
  eNotas: 9,
  whatsapp: 10,
  orulo: 11,
  kavoriBankSlip: 12,
  dwv: 13,
  openai: 14,
  crisp: 15,
  profile_picture: 16,
} as const;
export type IntegrationKind = keyof typeof IntegrationTypeEnum;
/**
 * The union of the numbers 0 to 16. It shares its name with the constant, so one import serves as
 * both value and type.
 */
export type IntegrationTypeEnum = (typeof IntegrationTypeEnum)[IntegrationKind];

/**
 * Object.keys keeps the order in which the kinds are written above, so this list runs from 0 to
 * 16.
 */
export const integrationKinds = Object.keys(IntegrationTypeEnum) as IntegrationKind[];

/**
 * The reverse lookup: 4 gives "mailChimp". The number must be one of those above, since for others
 * find returns undefined, which the return type doesn't show.
 */
export function kindOf(type: IntegrationTypeEnum): IntegrationKind {
  return integrationKinds.find((kind) => IntegrationTypeEnum[kind] === type)!;
}

/** Whether the partner has approved the agency. */
export const IntegrationStatusEnum = { in_approval: 'in_approval', inactive: 'inactive', active: 'active' } as const;
export type IntegrationStatus = keyof typeof IntegrationStatusEnum;

/** The segments of the integrations page. */
export const IntegrationsSegmentEnum = { natives: 0, make: 1, apiKeys: 2, webhooks: 3 } as const;
export type IntegrationsSegmentEnum = (typeof IntegrationsSegmentEnum)[keyof typeof IntegrationsSegmentEnum];
