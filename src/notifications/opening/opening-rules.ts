/*
 * Decides what a notification opens, as plain data and without opening it. findTarget looks up a
 * rule by action, by a tapped link or by the type of the linked record; the rule builds a target
 * for a page, modal, record or file, or returns undefined. The opener then carries the target out.
 * The tables and functions keep no state between calls.
 */
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import type { CalendarItem } from '#calendar/calendar-item';
import { escapeHtml } from '#core/markup/escape-html';
import { type Destination, destination } from '#core/navigation/destination';
import { LARGE, SLIM } from '#core/navigation/modal-sizes';
import type { Opening, ParamsOf, ScreenName } from '#core/navigation/names';
import { type PropertyReserve, PropertyReserveParentPage } from '#deals/property-reserve';
import { FederalIncomeSegmentEnum } from '#invoices/federal-income';
import type { NotaFiscal } from '#invoices/nota-fiscal';
import { type Notification, NotificationActionEnum as Action, type NotificationLink } from '../notification';

export interface PageTarget {
  page: ScreenName;
  params: ParamsOf<ScreenName>;
}

export interface ModalTarget {
  modal: ScreenName;
  params: ParamsOf<ScreenName>;
  style: string;
  closeOnOutside?: boolean;
}

/** A modal whose record must be loaded first. */
export interface RecordTarget extends Omit<ModalTarget, 'params'> {
  read: LinkedRecord;
  key: string | number | undefined;
  /**
   * With never as the parameter, functions for different record types fit here. The price is a
   * cast at the call, and the rule itself has to make read and params agree on the type of the
   * record.
   */
  params: (record: never) => ParamsOf<ScreenName>;
  /** Translation key of the error if the record can't be loaded. Without it, nothing happens then. */
  failure?: string;
}

/** A report: phones share it, browsers open it. */
export interface FileTarget {
  file: string;
  title: string;
}

/**
 * The variants have no common tag; the opener tells them apart by the fields page, file and read.
 * A new variant needs a field of its own.
 */
export type Target = PageTarget | ModalTarget | RecordTarget | FileTarget;
export type LinkedRecord = 'nota-fiscal' | 'calendar-item' | 'property-reserve';

/** Whether the notification opens a message to a customer. Only these need texts. */
export const opensMessage = ({ action = '' }: Notification): boolean =>
  action === 'open_whatsapp_report' || action === 'open_email_report';

export interface OpeningContext {
  installedApp: boolean;
  /** Returns the translation of a key, in the customers' language. */
  text: (key: string) => string;
}

type Rule = (notification: Notification, context: OpeningContext) => Target | undefined;

/**
 * Ties the parameters to the named screen at compile time. A screen opened without parameters gets
 * an empty object.
 */
const page = <Name extends ScreenName, Given extends ParamsOf<Name>>(
  name: Name,
  ...[params]: Opening<Name, Given>
): PageTarget => ({ page: name, params: params ?? {} });
/**
 * Splits a destination into the fields of a target; the size is large unless the rule names
 * another.
 */
const modal = ({ name, params }: Destination, style = LARGE.style): ModalTarget => ({ modal: name, params, style });

/** A rule that needs a linked record. */
const linked =
  (rule: (link: NotificationLink) => Target | undefined): Rule =>
  ({ link }) =>
    link && rule(link);
/** A rule for a record whose upload has failed. It only exists on the device. */
const onPhone =
  (rule: (notification: Notification) => Target): Rule =>
  (notification, { installedApp }) =>
    installedApp ? rule(notification) : undefined;
/**
 * Without an address there is nothing to open, so the result is undefined.
 */
const report: Rule = ({ url, title }) => (url ? { file: url, title } : undefined);
/**
 * Makes the rules for three actions that differ just in the two flags.
 */
const lease = (bailInvoice: boolean, documentActivity: boolean): Rule =>
  linked(({ lease_code }) => page('leases-page', { code: lease_code, bailInvoice, documentActivity }));
/**
 * The part after the first underscore: sync_person gives person, and system, which has none, gives
 * undefined.
 */
const kindAfterSync = (type: string): string | undefined => type.split('_')[1];

/** Targets by action. A rule returns undefined if there is nothing to open. */
const ACTIONS: Readonly<Record<string, Rule>> = {
  [Action.OpenInvoice]: linked(({ db_id }) =>
    modal(destination('InvoiceDetailsComponent', { invoice: { invoice_id: db_id } })),
  ),
  [Action.OpenNotaFiscal]: linked(({ db_key }) => ({
    modal: 'NotaFiscalFormComponent',
    read: 'nota-fiscal',
    key: db_key,
    params: (notaFiscal: NotaFiscal) => destination('NotaFiscalFormComponent', { notaFiscal }).params,
    style: SLIM.style,
    closeOnOutside: false,
  })),
  [Action.OpenLease]: lease(false, false),
  open_lease_bail_invoice: lease(true, false),
  open_document_activities: lease(false, true),
  open_contract: linked(({ code }) => page('contracts-page', { code })),
  [Action.OpenDIMOB]: () => page('federal-income', { segmentState: FederalIncomeSegmentEnum.DIMOB }),
  [Action.OpenLandlordIncomeReport]: () =>
    page('federal-income', { segmentState: FederalIncomeSegmentEnum.IncomeReport }),
  [Action.PropertyMatch]: () => page('deals', { filterParams: 'only_new_properties' }),
  [Action.OpenReport]: report,
  [Action.DownloadReport]: report,
  [Action.OpenLead]: onPhone(({ app_client_database_id, code }) =>
    page('leads-page', { _id: app_client_database_id, code }),
  ),
  // Has no onPhone, so it works in browsers too. With the type sync_person and the key d, it gives
  // the contactId d and the contactType person; a type without an underscore also gives person.
  [Action.OpenPerson]: ({ app_client_database_id: id, type }) =>
    page('contacts-page', { _id: id, contactId: id, contactType: kindAfterSync(type) ?? 'person' }),
  [Action.OpenOrganization]: onPhone(({ app_client_database_id, type }) =>
    page('contacts-page', { _id: app_client_database_id, contactType: kindAfterSync(type) }),
  ),
  [Action.OpenProperty]: onPhone(({ app_client_database_id }) =>
    page('properties-page', { _id: app_client_database_id, code: '0' }),
  ),
  open_contact: linked(({ type = '', code, db_id }) =>
    page('contacts-page', { show: `${type.toLowerCase()}-${code}`, contactId: db_id }),
  ),
  open_note_lead: linked(({ code, db_id }) => page('leads-page', { code, leadId: db_id })),
  open_note_property: linked(({ code, db_id }) => page('properties-page', { code, propertyDbId: db_id })),
  [Action.OpenDeal]: linked(({ db_key = '' }) => page('deal/details', { deal_id: db_key })),
  [Action.OpenLandlordAccount]: linked(({ landlord_account_id }) =>
    page('financial-landlord-page', { landlordAccountId: landlord_account_id }),
  ),
  open_financial_transaction: linked(({ transaction_id }) =>
    transaction_id ? page('financial-transaction-page', { financialTransactionId: transaction_id }) : undefined,
  ),
  [Action.OpenDocument]: linked(({ document }) =>
    document ? modal(destination('DocumentFormComponent', { documentId: document })) : undefined,
  ),
  [Action.CreateDocument]: () => modal(destination('DocumentFormComponent')),
  [Action.OpenAnalysis]: linked(({ lease_code, db_id }) =>
    modal(
      destination('AnalysisFinancingFormComponent', lease_code ? { leaseCode: lease_code } : { analysisId: db_id }),
    ),
  ),
  // The context's text is a real translator just for this action and the e-mail one. A further
  // rule that uses it has to be added to opensMessage, or it gets the bare keys.
  open_whatsapp_report: ({ url = '' }, { text }) =>
    modal(
      destination('WhatsAppSendComponent', { defaultMessage: `${text('share_property_report_body')}\n\n${url}` }),
      'whatsapp-sharing-size',
    ),
  open_email_report: ({ url = '' }, { text }) =>
    modal(destination('SendEmailComponent', { subject: '', body: reportMail(url, text), showSignature: true })),
};

/** Targets by type of the linked record. */
const LINK_TYPES: Readonly<Record<string, (notification: Notification, link: NotificationLink) => Target>> = {
  // The code in these rules comes from the notification, while db_id comes from the link. Code '4'
  // gives person-4.
  Person: ({ code }) => page('contacts-page', { show: `person-${code}` }),
  Organization: ({ code }) => page('contacts-page', { show: `organization-${code}` }),
  Property: ({ code }, { db_id }) => page('properties-page', { code, propertyDbId: db_id }),
  Lead: ({ code }, { db_id }) => page('leads-page', { code, leadId: db_id }),
  Calendar: (_, { db_id }) => ({
    modal: 'CalendarItemDetailsComponent',
    read: 'calendar-item',
    key: db_id,
    params: (item: CalendarItem) =>
      destination('CalendarItemDetailsComponent', {
        calendar_item: item,
        contact: item.parent,
        item_type: CalendarItemTypeEnum[item.type],
        links: item.links,
        user: item.user,
      }).params,
    style: SLIM.style,
  }),
  PropertyReserve: (_, { db_id }) => ({
    modal: 'PropertyReserveDetailsComponent',
    read: 'property-reserve',
    key: db_id,
    params: (reserve: PropertyReserve) =>
      destination('PropertyReserveDetailsComponent', { reserve, parentPage: PropertyReserveParentPage.other }).params,
    style: SLIM.style,
    failure: 'reserve_error_get',
  }),
};

/** Targets in the installed app for links to the web app, by the first part of their path. */
const WEB_APP_PAGES: Readonly<Record<string, (first: string, second: string) => PageTarget>> = {
  // Both parts come from the path: contacts/person/12 gives person-12.
  contacts: (kind, code) => page('contacts-page', { show: `${kind}-${code}` }),
  properties: (code, database) => page('properties-page', { code, database }),
  lead: (code) => page('leads-page', { code }),
  deal: (id) => page('deal/details', { deal_id: id }),
};

/**
 * The target of a notification: by its action, by the link that the user tapped in its text, or by its record.
 * Undefined if it has none.
 */
export function findTarget(notification: Notification, context: OpeningContext): Target | undefined {
  const { action = '', link, innerhtml_link } = notification;
  // hasOwn keeps inherited names such as toString from passing for actions. A known action ends
  // the search even if its rule finds nothing, so the record isn't tried after it.
  if (!innerhtml_link && Object.hasOwn(ACTIONS, action)) return ACTIONS[action]!(notification, context);
  // This is final as well: an unknown web link opens nothing. In a browser, a tapped link skips
  // the action and leaves the choice to the record.
  if (innerhtml_link && context.installedApp) return pageOfWebLink(innerhtml_link);
  // A missing type becomes an empty text, which isn't a key of the table, so the lookup after it
  // can rely on the type.
  return link && Object.hasOwn(LINK_TYPES, link.type ?? '') ? LINK_TYPES[link.type!]!(notification, link) : undefined;
}

function pageOfWebLink(address: string): PageTarget | undefined {
  // Drops everything up to the first #, then skips the empty part before the first slash. From
  // "#/properties/8/serra-azul" come the target properties, first 8 and second serra-azul. Without
  // a #, nothing is left and the target is empty.
  const [, target = '', first = '', second = ''] = address.replace(/^[^#]*#?/, '').split('/');
  return Object.hasOwn(WEB_APP_PAGES, target) ? WEB_APP_PAGES[target]!(first, second) : undefined;
}

function reportMail(url: string, text: OpeningContext['text']): string {
  // Escaped once for both uses, the attribute and the visible text. A quote in the address would
  // otherwise end the href: u?b="2" becomes u?b=&quot;2&quot;.
  const address = escapeHtml(url);
  const body = text('share_property_report_body').replace('\n\n', '</br></br>');
  return `${body}</br><a href="${address}"></br>${address}</a></br></br>${text('yours_sincerely')},`;
}
