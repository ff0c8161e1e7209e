/*
 * Maps records to the screens that show them, as data that the revisions page then opens.
 * `revisionTarget` passes on the whole record of an earlier state, while `restoredTarget` passes
 * the keys of the record that now exists, so that its screen loads it. Both give undefined where
 * there is no screen to open.
 */
import { type CalendarItemKind, CalendarItemTypeEnum } from '#calendar/calendar-enums';
import type { CalendarItem } from '#calendar/calendar-item';
import { type Destination, destination } from '#core/navigation/destination';
import type { ModalOptions } from '#core/navigation/overlays.service';
import { TextTemplatePageStateEnum } from '#mail/text-template';
import { contactTarget, dealTarget, leaseTarget } from '../cards/entry-targets';
import { LARGE, LARGE_FORM, MEDIUM } from '#core/navigation/modal-sizes';
import type { RegisterType, Revision, RevisionRestoreResult } from '../revision';

/** Opens as a page, or as a modal if `modal` is set. */
export type RevisionTarget = Destination & { modal?: ModalOptions };

/**
 * Adds the modal options to a copy, so the given destination stays unchanged.
 */
const asModal = (target: Destination, modal: ModalOptions): RevisionTarget => ({ ...target, modal });

/** The screen that shows a revision: the record's own one, in a read-only mode. */
export function revisionTarget(kind: RegisterType, { type, details }: Revision): RevisionTarget | undefined {
  // The server sends the record as its screen expects it.
  const record = details as never;
  // There is a case for each `RegisterType`, hence no default. A new type needs a case here, or
  // its revisions open nothing.
  switch (kind) {
    case 'deal':
      return destination('DealRevisionPage', { deal: record });
    case 'property':
      return destination('PropertyDetailsComponent', { property: record, propertyType: 'revision' });
    case 'contact':
    case 'lead': {
      const params = { contact: record, contactType: 'revision' };
      // A lead opens as a person whatever its `type` says. Contacts depend on `type`, and an
      // unknown one has no screen.
      if (kind === 'lead' || type === 'person') return destination('PersonDetailsComponent', params);
      return type === 'organization' ? destination('OrganizationDetailsComponent', params) : undefined;
    }
    case 'lease':
      return destination('LeaseDetailsComponent', { lease: record, leaseType: 'revision' });
    case 'signature_and_sale':
      return destination('ContractDetailsComponent', { contract: record, contractType: 'revision' });
    case 'parameters':
      return destination('ParametersRevisionComponent', { parametersRevision: record });
    case 'calendar':
      return asModal(calendarTarget(record), MEDIUM);
    case 'text_template': {
      const params = { page_state: TextTemplatePageStateEnum.Read, text_template: record };
      return asModal(destination('TextTemplateFormComponent', params), LARGE);
    }
    // Reports and site pages share the summary screen and differ in which of its inputs is filled.
    case 'report':
      return asModal(destination('RevisionSummaryComponent', { report: record }), MEDIUM);
    case 'site_content':
      return asModal(destination('RevisionSummaryComponent', { content: record }), MEDIUM);
  }
}

/**
 * The kind comes from `item_type` if present, otherwise from `type`. Links may arrive as one
 * object or as a list, and `[links].flat()` makes a list of either: `{ type: 'Deal' }` becomes `[{
 * type: 'Deal' }]`. Without links the parameter stays undefined.
 */
function calendarTarget(item: CalendarItem & { item_type?: CalendarItemKind }): Destination {
  return destination('CalendarItemDetailsComponent', {
    item_type: CalendarItemTypeEnum[item.item_type ?? item.type],
    calendar_item: item,
    contact: item.parent,
    links: item.links && [item.links].flat(),
    user: item.user,
    read_only: true,
  });
}

/** The screen of the restored record. Undefined for calendar items and settings. */
export function restoredTarget({ type, details }: RevisionRestoreResult): RevisionTarget | undefined {
  const { code, db_key, report_key, content_key } = details;
  // Has to come before the switch, because `type` can still be "lead" here although the record is
  // to be opened as a contact.
  if (details.message === 'not_change_to_lead') return contactTarget(details.contact_type, details.contact_code);
  switch (type) {
    case 'deal':
      return dealTarget(db_key);
    case 'property':
      return destination('properties-page', { code });
    case 'contact':
      // This `details.type` is the kind of contact, unlike the outer `type`, which is the kind of
      // record.
      return contactTarget(details.type, code);
    case 'lead':
      return contactTarget('lead', code);
    case 'lease':
      return leaseTarget(code);
    case 'signature_and_sale':
      return destination('contracts-page', { code });
    case 'report':
      // `report_key` is optional in the type because results for other records lack it. A report
      // is expected to have it.
      return destination('ReportViewPage', { report_id: report_key! });
    case 'site_content':
      return asModal(destination('SiteContentEditorComponent', { contentId: content_key }), LARGE_FORM);
    case 'text_template': {
      // Opens the template by its id, whereas a revision hands over the record itself.
      const params = { page_state: TextTemplatePageStateEnum.Read, text_template_id: db_key };
      return asModal(destination('TextTemplateFormComponent', params), LARGE);
    }
    default:
      // The result's type may be any text, so unknown types also end here and nothing opens.
      return undefined;
  }
}
