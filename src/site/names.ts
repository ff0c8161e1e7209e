import type { AgencyParameters } from '#core/agency/agency-parameters';

declare module '#core/navigation/names' {
  interface Screens {
    'settings/site': Opens<{ pageOrigin?: string; parameters?: AgencyParameters }>;
    'site-configuration': Opens;
    'site-contents': Opens;
    'site-menu': Opens;
    'site-popups': Opens;
  }
}
