import { computed, signal } from '@angular/core';
import { type MailRecipientType, MailRecipientTypeEnum } from '#contacts/contact-enums';
import { plainToHtml } from '#core/markup/escape-html';
import { differ } from '#core/utils/differ';
import type { Property } from '#properties/property';
import { type EmailDeal, type EmailHeader, type EmailLink, newEmail, type OutgoingEmail } from '../email';
import {
  type Addressable,
  addressList,
  hasAddress,
  type Recipient,
  type RecipientChange,
  type RecipientKind,
  toRecipient,
} from '../inputs/recipient';
import {
  isPlainGroup,
  type TextTemplate,
  type TextTemplatesParams,
  type TextTemplateTransformLink,
} from '../text-template';

export interface DraftStart {
  to?: string | readonly string[] | undefined;
  cc?: string | readonly string[] | undefined;
  bcc?: string | readonly string[] | undefined;
  subject?: string | undefined;
  body?: string | undefined;
  header?: EmailHeader | undefined;
  attachments?: readonly File[] | undefined;
  /** The linked contact. All of their addresses become recipients. */
  contact?: Addressable | undefined;
  /** The linked contact, who need not be a recipient. */
  contactId?: string | undefined;
  contactType?: string | undefined;
  deal?: EmailDeal | null | undefined;
  /** Copied from the e-mail that is answered. */
  private?: boolean | undefined;
  mailRecipientType?: MailRecipientType | undefined;
  newContactEmails?: readonly string[] | undefined;
}

export interface ComposeParams extends DraftStart {
  propertyKey?: string;
  propertiesKeys?: readonly string[];
  /** Adds the signature even if `body` is given. */
  showSignature?: boolean;
  openTextTemplateOnInit?: boolean;
  textTemplateOptions?: TextTemplatesParams;
}

const LISTS = { to: 'delivered_to', cc: 'delivered_cc', bcc: 'delivered_bcc' } as const;
const CONTACT_KINDS: readonly string[] = ['person', 'organization', 'lead'];

/** An e-mail that is being written. It outlives its component, so that the user can return to an unsent answer. */
export class MailDraft {
  readonly mailRecipientType: MailRecipientType;
  readonly email = signal(newEmail());
  readonly attachments = signal<readonly File[]>([]);
  readonly emailProperties = signal<readonly Property[]>([]);
  /** The contact whose history will show the e-mail, and whose data fill a template. */
  readonly contact = signal<Recipient | undefined>(undefined);
  /** Whether the e-mail was begun for somebody, as a reply is. */
  readonly isAddressed: boolean;
  /** Whether the fields for copies are shown. */
  readonly expanded = signal(false);
  readonly newContactEmails = signal<readonly string[]>([]);
  #template?: TextTemplate;
  readonly #content = computed(() => {
    const { subject, body, delivered_to, delivered_cc, delivered_bcc } = this.email();
    const files = this.attachments().map(({ name }) => name);
    const properties = this.emailProperties().map(({ db_id }) => db_id);
    return {
      subject,
      body,
      recipients: [delivered_to, delivered_cc, delivered_bcc].join('|'),
      files: files.join(),
      properties: properties.join(),
    };
  });
  readonly #start = signal(this.#content());
  readonly isChanged = computed(() => differ(this.#content(), this.#start()));

  /** Why the e-mail can't be sent yet, as a translation key. */
  readonly fault = computed(() => {
    const { body, delivered_to } = this.email();
    return !body.trim() ? 'email_body_missing' : delivered_to[0] ? '' : 'add_email_recipient';
  });

  /** The records whose data fill a template in. */
  readonly transformLink = computed((): TextTemplateTransformLink | undefined => {
    const [contact, property] = [this.contact(), this.emailProperties()[0]];
    if (!contact?.db_id) return undefined;
    return {
      contacts: [{ type: contact.type, db_id: contact.db_id }],
      property: property ? { db_id: property.db_id } : {},
    };
  });

  constructor(start: DraftStart = {}) {
    const { subject = '', body = '', header = null, deal = null, contactId, contactType } = start;
    const contact = start.contact && toRecipient(start.contact);
    const [delivered_to, delivered_cc, delivered_bcc] = [
      addressList(start.to, contact?.emails),
      addressList(start.cc),
      addressList(start.bcc),
    ];
    this.mailRecipientType = start.mailRecipientType ?? MailRecipientTypeEnum.Contact;
    this.email.set(
      newEmail({ subject, body, header, deal, private: !!start.private, delivered_to, delivered_cc, delivered_bcc }),
    );
    this.isAddressed = delivered_to.length > 0;
    this.attachments.set(start.attachments ?? []);
    this.expanded.set(delivered_cc.length + delivered_bcc.length > 0);
    this.newContactEmails.set(start.newContactEmails ?? []);
    const named = contactId && contactType ? { db_id: contactId, type: contactType } : undefined;
    const linked = contact
      ? { ...contact, ...named }
      : named && toRecipient({ ...named, emails: delivered_to.slice(0, 1) });
    if (isContact(linked)) this.contact.set(linked);
    this.#start.set(this.#content());
  }

  set(changes: Partial<OutgoingEmail>): void {
    this.email.update((email) => ({ ...email, ...changes }));
  }

  addresses(kind: RecipientKind): string[] {
    return this.email()[LISTS[kind]];
  }

  /** Returns whether this links another contact. A copy can't replace the contact that the e-mail is for. */
  insertEmail({ contactLastSelected: added, contacts }: RecipientChange, kind: RecipientKind): boolean {
    this.#add(kind, kind === 'to' ? [added.email] : added.emails);
    if (kind === 'to' && added.emails.length > 1) {
      this.#add('cc', added.emails.slice(1));
      this.newContactEmails.set(['cc']);
      this.expanded.set(true);
    }
    if (contacts.length > 1 || !isContact(added) || (kind !== 'to' && this.contact())) return false;
    this.contact.set(added);
    return true;
  }

  /** Returns whether the linked contact was removed. The next recipient then takes their place. */
  removeEmail({ contactLastSelected: removed, contacts }: RecipientChange, kind: RecipientKind): boolean {
    this.set({ [LISTS[kind]]: this.addresses(kind).filter((address) => !hasAddress(removed.emails, address)) });
    // Don't show the e-mail in the history of a contact who doesn't get it.
    if ((kind !== 'to' || contacts.length) && !this.#loses(removed)) return false;
    this.contact.set(contacts.find(isContact));
    if (!contacts.length) this.set({ deal: null });
    return true;
  }

  /** Inserts the template's text before the body, and its title as the subject. */
  useTemplate(template: TextTemplate): void {
    this.#template = template;
    this.set({ subject: template.title, body: markupOf(template) + this.email().body });
  }

  /** The last template, unless the user has edited its text. */
  untouchedTemplate(): TextTemplate | undefined {
    return this.#template && this.email().body.startsWith(markupOf(this.#template)) ? this.#template : undefined;
  }

  /** Replaces the untouched template with the same one, filled in from other records. */
  refillTemplate(filled: TextTemplate): void {
    const [before, { subject, body }] = [this.untouchedTemplate(), this.email()];
    if (before?.db_id !== filled.db_id) return;
    this.#template = filled;
    this.set({
      subject: subject === before.title ? filled.title : subject,
      body: markupOf(filled) + body.slice(markupOf(before).length),
    });
  }

  /** Adding the signature doesn't count as a change of the user's. */
  addSignature(signature: string): void {
    const ending = `<br><br>--<br>${signature}`;
    this.set({ body: this.email().body + ending });
    this.#start.update((start) => ({ ...start, body: start.body + ending }));
  }

  addProperties(added: readonly Property[], { given = false } = {}): void {
    const isNew = ({ db_id }: Property): boolean => !this.emailProperties().some((other) => other.db_id === db_id);
    this.emailProperties.update((properties) => [...properties, ...added.filter(isNew)]);
    if (given) this.#start.update((start) => ({ ...start, properties: this.#content().properties }));
  }

  /** The services fill in what is missing. */
  toSend(noSubject: string): Partial<OutgoingEmail> {
    const [{ header, deal, properties: _, ...email }, contact] = [this.email(), this.contact()];
    const properties = this.emailProperties().map(({ db_id, code }) => ({ db_id, code }));
    return {
      ...email,
      subject: email.subject.trim() || noSubject,
      links: [
        ...(contact?.db_id ? [{ type: contact.type as EmailLink['type'], link_id: contact.db_id }] : []),
        ...(deal ? [{ type: 'Deal' as const, link_id: deal.db_key }] : []),
      ],
      ...(header && { header }),
      ...(deal && { deal }),
      ...(properties.length && { properties }),
    };
  }

  /** Whether the removed recipient was the linked contact, and gets no copy either. */
  #loses({ email }: Recipient): boolean {
    const { emails = [] } = this.contact() ?? {};
    const remaining = Object.values(LISTS).flatMap((list) => this.email()[list]);
    return hasAddress(emails, email) && !remaining.some((address) => hasAddress(emails, address));
  }

  #add(kind: RecipientKind, addresses: readonly string[]): void {
    this.set({ [LISTS[kind]]: addressList(this.addresses(kind), addresses) });
  }
}

/** False for users, typed addresses and contacts that this device hasn't uploaded yet. */
function isContact(recipient: Recipient | undefined): boolean {
  return !!recipient?.db_id && recipient.db_id !== '0' && CONTACT_KINDS.includes(recipient.type);
}

const markupOf = ({ body, group_name }: TextTemplate): string => (isPlainGroup(group_name) ? plainToHtml(body) : body);
