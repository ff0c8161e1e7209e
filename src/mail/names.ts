import type { Contact } from '#contacts/contact';
import type { MailRecipientType } from '#contacts/contact-enums';
import type { PhoneEntry } from '#core/user/user-profile';
import type { EmailDetails } from './email';

declare module '#core/navigation/names' {
  interface Screens {
    EmailDetailsComponent: Opens<{
      emailData: EmailDetails['email'];
      emailHistory?: EmailDetails['email_history'];
      emailContact?: EmailDetails['contact'];
      emailDeliveredContacts?: EmailDetails['delivered_contacts'];
      emailCcContacts?: EmailDetails['cc_contacts'];
      emailBccContacts?: EmailDetails['bcc_contacts'];
    }>;
    mails: Opens<{ user_mail_key?: string }>;
    SendEmailComponent: Opens<
      {
        to?: string;
        cc?: readonly string[];
        subject?: string;
        body?: string;
        showSignature?: boolean;
        contactId?: string;
        contactType?: string;
        mailRecipientType?: MailRecipientType;
        newContactEmails?: readonly string[];
      },
      string
    >;
    WhatsAppSendComponent: Opens<{ whatsappNumber?: PhoneEntry; contact?: Contact; defaultMessage?: string }>;
  }
}
