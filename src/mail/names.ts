import type { ComposeParams } from './compose/mail-draft';
import type { EmailDetails } from './email';
import type { MailConfig } from './mail-config';
import type { TextTemplate, TextTemplateGroup, TextTemplatePageStateEnum, TextTemplatesParams } from './text-template';
import type { MessageProperty, WhatsAppContact, WhatsAppDeal, WhatsAppPhone } from './whatsapp/whatsapp-message';

declare module '#core/navigation/names' {
  interface Screens {
    EmailDetailsComponent: Opens<{
      emailData: EmailDetails['email'];
      emailHistory?: EmailDetails['email_history'];
      emailContact?: EmailDetails['contact'];
      emailDeliveredContacts?: EmailDetails['delivered_contacts'];
      emailCcContacts?: EmailDetails['cc_contacts'];
      emailBccContacts?: EmailDetails['bcc_contacts'];
      /** For e-mails that the system has sent: they can't be answered. */
      readOnly?: boolean;
    }>;
    /** Closes with the saved configuration, or with the address at which the access has to be allowed. */
    MailAccountConfigComponent: Opens<{ mailConfig?: MailConfig }, MailConfig | string>;
    /** The key "all" opens the mailbox without an e-mail. */
    mails: Opens<{ key?: string; user_mail_key?: string }>;
    /** Closes with the key of the e-mail that was sent. */
    SendEmailComponent: Opens<ComposeParams, string>;
    /** As a page it manages the templates; with `viewType` list it closes with the one that was picked. */
    'settings/text-templates': Opens<TextTemplatesParams, TextTemplate>;
    TextTemplateFormComponent: Opens<
      {
        page_state: TextTemplatePageStateEnum;
        text_template?: TextTemplate;
        text_template_id?: string;
        group_name?: TextTemplateGroup;
        accountType?: string;
      },
      TextTemplate
    >;
    /** Closes with whether the message was kept as an activity. */
    WhatsAppSendComponent: Opens<
      {
        contact?: WhatsAppContact;
        whatsappNumber?: WhatsAppPhone;
        selectedProperties?: readonly MessageProperty[];
        property?: MessageProperty;
        document?: { db_id: RecordKey | null };
        deal?: WhatsAppDeal;
        source?: string;
        /** Usually one of `WhatsAppTemplateKey`. */
        selectedTemplateId?: string;
        defaultMessage?: string;
      },
      boolean
    >;
  }
}
