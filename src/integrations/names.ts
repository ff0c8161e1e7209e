import type { Integration } from './integration';
import type { IntegrationTypeEnum } from './integration-kinds';

declare module '#core/navigation/names' {
  interface Screens {
    adverts: Opens;
    IntegrationsFormModalComponent: Opens<
      { integration?: Integration; integrationTypeSelected: IntegrationTypeEnum; formDisabled: boolean },
      boolean
    >;
  }
}
