import { Component, input } from '@angular/core';
import type { Email, EmailDetails } from '../email';
import { AnswerDrafts } from './answer-drafts.service';
import { MailViewComponent } from './mail-view.component';

/** Shows an e-mail outside the mailbox. The caller has already read it. */
@Component({
  selector: 'mail-view-modal',
  imports: [MailViewComponent],
  providers: [AnswerDrafts],
  template: `
    <mail-view
      [emailData]="emailData()"
      [emailHistory]="emailHistory()"
      [emailContact]="emailContact()"
      [emailDeliveredContacts]="emailDeliveredContacts()"
      [emailCcContacts]="emailCcContacts()"
      [emailBccContacts]="emailBccContacts()"
      [readOnly]="readOnly()"
    />
  `,
  styles: `
    :host {
      display: grid;
      grid-template: minmax(0, 1fr) / minmax(0, 1fr);
    }
  `,
})
export class EmailDetailsComponent {
  readonly emailData = input.required<Email>();
  readonly emailHistory = input<Email[]>([]);
  readonly emailContact = input<EmailDetails['contact']>(null);
  readonly emailDeliveredContacts = input<EmailDetails['delivered_contacts']>([]);
  readonly emailCcContacts = input<EmailDetails['cc_contacts']>([]);
  readonly emailBccContacts = input<EmailDetails['bcc_contacts']>([]);
  readonly readOnly = input(false);
}
