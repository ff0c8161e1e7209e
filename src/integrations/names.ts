import type { UserProfile } from '#core/user/user-profile';
import type { ChatConversation } from '#mail/chat-conversation';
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

  interface Blocks {
    'chat-conversations': Shows<{
      conversations: readonly ChatConversation[];
      websiteID: string;
      contactID: string;
      contactType: string;
    }>;
  }
}
