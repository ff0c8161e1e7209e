import type { UserProfile } from '#core/user/user-profile';
import type { TextTemplate } from '#mail/text-template';
import type { Property } from '#properties/property';
import type { Integration } from './integration';
import type { IntegrationTypeEnum } from './integration-kinds';

declare module '#core/navigation/names' {
  interface Screens {
    adverts: Opens;
    AiTextTemplatesComponent: Opens<{ openaiTemplates: TextTemplate[]; user?: UserProfile }, TextTemplate>;
    integrations: Opens;
    IntegrationsFormModalComponent: Opens<
      { integration?: Integration; integrationTypeSelected: IntegrationTypeEnum; formDisabled: boolean },
      boolean
    >;
    PropertyOruloFormComponent: Opens<{ property: Property }>;
  }
}
