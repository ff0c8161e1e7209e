import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { ParentNameEnum } from '#contacts/contact-enums';
import { hasProperties } from '#core/agency/has-properties';
import type { KeyPart } from '#core/language/key-part';
import { type Destination, destination } from '#core/navigation/destination';
import { LARGE, SLIM } from '#core/navigation/modal-sizes';
import type { ParamsOf, ScreenName } from '#core/navigation/names';
import { mayWriteAgreements } from '#core/user/agreement-rights';
import { mayAdd } from '#core/user/own-rights';
import type { UserRules } from '#core/user/user-rules';
import { CopyMode } from '#core/utils/enumerations';

type ShortcutName = KeyPart<'shortcut_'>;
/** The kinds of record whose creation has a notice, such as "person_registered". */
export type RegisteredKind = KeyPart<'', '_registered'>;

/** A shortcut on the home page, and what it opens. */
export interface ShortcutItem {
  /** The key that is stored in users' lists. */
  name: ShortcutName;
  /** The name of an icon, or the path of a picture. */
  icon: string;
  /** Adds a small plus to the icon, for shortcuts that create a record. */
  icon_add?: boolean;
  /** The name of the screen. */
  screen: ScreenName;
  /** "section" replaces the page like a menu entry; "page" opens above the home page. */
  as: 'section' | 'page' | 'modal';
  params?: ParamsOf<ScreenName>;
  /** CSS classes of the modal. */
  style?: string;
  /** The kind of record that the screen creates, for the notice. */
  creates?: RegisteredKind;
  /** What happens with the record that the screen returns. */
  then?: 'show-nota-fiscal' | 'show-email';
  /** Types of agency that don't have this shortcut. */
  hiddenFor?: string[];
  /** A right that the shortcut needs in addition to those of its menu entry. */
  needs?: (rules: UserRules) => boolean;
}

/** The maximum number of shortcuts. */
export const PLACES = 12;

const picture = (name: string): string => `assets/icon/${name}.svg`;

function section(name: ShortcutName, icon: string, screen: ScreenName): ShortcutItem {
  return { name, icon, screen, as: 'section' };
}

function form(name: ShortcutName, icon: string, target: Destination, style = LARGE.style): ShortcutItem {
  const { name: screen, params } = target;
  return { name, icon, icon_add: true, screen, as: 'modal', params, style };
}

function activity(name: ShortcutName, icon: string, itemType: CalendarItemTypeEnum): ShortcutItem {
  const target = destination('CalendarItemFormComponent', { itemType });
  // The user may change the type of activity in the form, so the notice doesn't name it.
  return { ...form(name, icon, target, SLIM.style), creates: 'calendar_item' };
}

const saas = { hiddenFor: ['saas'] };
const inContacts = { parentName: ParentNameEnum.contacts };

/** All shortcuts, in the order in which the editor shows them. */
export const shortcutCatalog: readonly ShortcutItem[] = [
  { ...section('property_search', 'home_work', 'properties-page'), ...saas },
  section('pipeline_deal_or_card', picture('branching-arrows'), 'deals'),
  {
    ...form('new_deal_or_card', 'handshake', destination('DealFormComponent')),
    creates: 'deal_or_card',
    needs: (rules) => mayAdd(rules, 'deal'),
  },
  section('contacts', 'people', 'contacts-page'),
  {
    ...form('new_person', 'person', destination('PersonAddModalComponent', inContacts)),
    creates: 'person',
    needs: (rules) => mayAdd(rules, 'contact'),
  },
  {
    ...form('new_organization', 'business', destination('OrganizationAddModalComponent')),
    creates: 'organization',
    needs: (rules) => mayAdd(rules, 'contact'),
  },
  section('leads_search', 'person_search', 'leads-page'),
  {
    ...form('new_lead', 'person_pin', destination('LeadAddModalComponent', { parentName: ParentNameEnum.leads })),
    creates: 'lead',
    needs: (rules) => mayAdd(rules, 'lead'),
  },
  section('calendar', 'event', 'calendar'),
  { ...activity('new_visit', 'place', CalendarItemTypeEnum.visit), ...saas },
  activity('new_task', picture('checked-seal'), CalendarItemTypeEnum.task),
  activity('new_call', 'call', CalendarItemTypeEnum.call),
  activity('new_whatsapp', 'chat', CalendarItemTypeEnum.whatsapp),
  {
    name: 'new_property',
    icon: 'home',
    icon_add: true,
    screen: 'property/new',
    as: 'page',
    ...saas,
    needs: (rules) => mayAdd(rules, 'property'),
  },
  section('emails', 'mail', 'mails'),
  { ...form('send_email', 'mail', destination('SendEmailComponent')), then: 'show-email' },
  form('send_whatsapp', 'sms', destination('WhatsAppSendComponent'), 'whatsapp-sharing-size'),
  section('reports', picture('bar-chart'), 'reports-page'),
  { ...section('adverts', picture('megaphone'), 'adverts'), ...saas },
  section('invoices', 'receipt_long', 'invoices-page'),
  {
    ...form('new_invoice', 'receipt', destination('InvoiceFormPage', { formType: CopyMode.New })),
    then: 'show-nota-fiscal',
    needs: mayWriteAgreements,
  },
  section('signature_and_sale', picture('clipboard-pencil'), 'contracts-page'),
  section('finance_banks', 'account_balance_wallet', 'financial-accounts-page'),
];

const DEFAULTS =
  'property_search pipeline_deal_or_card new_deal_or_card contacts new_person calendar reports adverts new_property new_visit new_task leads_search';
const SAAS_DEFAULTS =
  'pipeline_deal_or_card contacts calendar emails new_deal_or_card new_person reports leads_search new_task invoices signature_and_sale finance_banks';

/** The shortcuts of users who haven't chosen any. */
export function defaultShortcuts(accountType: string): string[] {
  return (!hasProperties(accountType) ? SAAS_DEFAULTS : DEFAULTS).split(' ');
}
