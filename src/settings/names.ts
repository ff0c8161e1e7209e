import type { AgencyParameters } from '#core/agency/agency-parameters';

declare module '#core/navigation/names' {
  interface Screens {
    'digital-real-estate-settings': Opens;
    ParametersRevisionComponent: Opens<{ parametersRevision: AgencyParameters }>;
    settings: Opens<{ page?: string }>;
  }
}
