import type { UserProfile } from '#core/user/user-profile';
import type { ChatConversation } from '#mail/chat-conversation';
import type { TextTemplate } from '#mail/text-template';
import type { Property } from '#properties/property';
import type { ReportTable } from '#properties/property-answers';
import type { Advert } from './advert';
import type { Integration, OruloDetails } from './integration';
import type { IntegrationTypeEnum } from './integration-kinds';
import type { ThirdPartyApp } from './third-party-app';
import type { Webhook } from './webhook';

declare module '#core/navigation/names' {
  interface Screens {
    /**
     * Without `advert_key` it adds an advert. Closes with the new advert, or with true after changing an existing one.
     */
    AdvertFormComponent: Opens<
      { mediaSourcesActive?: readonly number[]; adverts?: readonly Advert[]; advert_key?: string },
      Advert | true
    >;
    /** `open` is the name of a portal, whose advert opens. */
    adverts: Opens<{ open?: string }>;
    AiTextTemplatesComponent: Opens<{ openaiTemplates: TextTemplate[]; user?: UserProfile }, TextTemplate>;
    integrations: Opens;
    /**
     * Edits a copy, and closes with true after saving it. Callers must then read the entry again. Despite its name,
     * `formDisabled` true lets the user change the settings. Without `integration` the entry is read from the server.
     * With `switchOn` the form opens with the integration switched on, to be saved.
     */
    IntegrationsFormModalComponent: Opens<
      {
        integration?: Integration;
        integrationTypeSelected: IntegrationTypeEnum;
        formDisabled: boolean;
        switchOn?: boolean;
      },
      boolean
    >;
    PropertyOruloFormComponent: Opens<{ oruloDetails?: OruloDetails; property?: Property }>;
    /** Shows a report as a table; with `advert_key` and `cursor` it reads on in that advert's log. */
    ReportTableModalComponent: Opens<{
      report: ReportTable;
      source_quantity: number;
      total_value: number;
      advert_key?: string;
      cursor?: string;
    }>;
    'third-party-form': Opens<{ thirdPartyIntegration?: ThirdPartyApp }, boolean>;
    'webhooks-form': Opens<{ webhook?: Webhook; accountType?: string }, boolean>;
  }

  interface Blocks {
    'chat-conversations': Shows<{
      conversations: readonly ChatConversation[];
      websiteID: string;
      contactID: string;
      contactType: string;
      expansionCard?: boolean;
    }>;
  }
}
