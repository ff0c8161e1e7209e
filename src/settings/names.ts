import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { RealEstate } from '#core/agency/real-estate';

declare module '#core/navigation/names' {
  interface Screens {
    'digital-real-estate-settings': Opens;
    ParametersRevisionComponent: Opens<{ parametersRevision: AgencyParameters }>;
    /** Edits the agency's own data, and closes with the saved data. Open it large, with `closeOnOutside: false`. */
    'real-estate-edit': Opens<Record<never, never>, RealEstate>;
    /** `page` is the name of the open modal, or "home". */
    settings: Opens<{ page?: string }>;
    'settings/custom-fields': Opens;
    'settings/media-sources': Opens;
    'settings/neighborhoods': Opens;
    'settings/property-features': Opens;
    'settings/property-types': Opens;
    'settings/tags': Opens;
  }
}
