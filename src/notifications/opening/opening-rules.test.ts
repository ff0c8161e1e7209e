/*
 * Checks which target findTarget chooses, without Angular or a screen. Tables pair the fields of a
 * notification with the expected target, once for a browser and once for the installed app,
 * because some rules depend on that. A last test runs the params function of a calendar target,
 * which the tables don't check.
 */
import { LARGE, SLIM } from '#core/navigation/modal-sizes';
import type { Notification } from '../notification';
import { findTarget, type RecordTarget, type Target } from './opening-rules';

/**
 * The values differ from field to field, so a rule that reads the wrong one fails: db_id is 7, but
 * code is '3' and lease_code '9'. There is no type, so this link leads nowhere by itself; a case
 * has to add an action or a type.
 */
const link = { db_id: 7, db_key: 'k7', code: '3', lease_code: '9', landlord_account_id: 5 };

/**
 * Fills in the required fields, so that a case lists just what matters to it. The translator
 * returns the key itself, which is why the expected messages contain keys such as
 * share_property_report_body.
 */
const target = (given: Partial<Notification>, installedApp: boolean): Target | undefined =>
  findTarget(
    { db_id: 1, type: 'system', title: '', date: '', read: false, ...given },
    { installedApp, text: (key) => key },
  );

// Failed uploads exist only on the device, so open_lead gives undefined here, even with a link of
// type Lead: a known action doesn't fall back to the record. The rule for open_person has no such
// limit.
describe('in a browser', () => {
  // Some cases pin down a choice between fields. open_analysis prefers the lease code '9' to the
  // db_id 7 and uses the db_id if there is no lease code. open_financial_transaction without a
  // transaction_id opens nothing, though its link names a Property. The action toString must not
  // find the method that objects inherit.
  it.each<[Partial<Notification>, unknown]>([
    // By action.
    [
      { action: 'open_invoice', link },
      { modal: 'InvoiceDetailsComponent', params: { invoice: { invoice_id: 7 } }, ...LARGE },
    ],
    [{ action: 'open_invoice' }, undefined],
    [
      { action: 'open_nota_fiscal', link },
      { modal: 'NotaFiscalFormComponent', read: 'nota-fiscal', key: 'k7', closeOnOutside: false, ...SLIM },
    ],
    [
      { action: 'open_lease', link },
      { page: 'leases-page', params: { code: '9', bailInvoice: false, documentActivity: false } },
    ],
    [
      { action: 'open_lease_bail_invoice', link },
      { page: 'leases-page', params: { code: '9', bailInvoice: true, documentActivity: false } },
    ],
    [
      { action: 'open_document_activities', link },
      { page: 'leases-page', params: { code: '9', bailInvoice: false, documentActivity: true } },
    ],
    [
      { action: 'open_contract', link },
      { page: 'contracts-page', params: { code: '3' } },
    ],
    [{ action: 'open_dimob' }, { page: 'federal-income', params: { segmentState: 0 } }],
    [{ action: 'open_landlord_income_reports' }, { page: 'federal-income', params: { segmentState: 1 } }],
    [{ action: 'property_match' }, { page: 'deals', params: { filterParams: 'only_new_properties' } }],
    [
      { action: 'open_report', title: 'a', url: 'u' },
      { file: 'u', title: 'a' },
    ],
    [{ action: 'download_report' }, undefined],
    [{ action: 'open_lead', app_client_database_id: 'd', link: { type: 'Lead' } }, undefined],
    [
      { action: 'open_person', app_client_database_id: 'd', type: 'sync_person' },
      { page: 'contacts-page', params: { _id: 'd', contactId: 'd', contactType: 'person' } },
    ],
    [
      { action: 'open_person', type: 'system' },
      { page: 'contacts-page', params: { contactType: 'person' } },
    ],
    [
      { action: 'open_contact', link: { ...link, type: 'Person' } },
      { page: 'contacts-page', params: { show: 'person-3', contactId: 7 } },
    ],
    [
      { action: 'open_note_lead', link },
      { page: 'leads-page', params: { code: '3', leadId: 7 } },
    ],
    [
      { action: 'open_note_property', link },
      { page: 'properties-page', params: { code: '3', propertyDbId: 7 } },
    ],
    [
      { action: 'open_deal', link },
      { page: 'deal/details', params: { deal_id: 'k7' } },
    ],
    [
      { action: 'open_landlord_account', link },
      { page: 'financial-landlord-page', params: { landlordAccountId: 5 } },
    ],
    [{ action: 'open_financial_transaction', link: { ...link, type: 'Property' } }, undefined],
    [{ action: 'open_document', link }, undefined],
    [
      { action: 'open_document', link: { document: 4 } },
      { modal: 'DocumentFormComponent', params: { documentId: 4 }, ...LARGE },
    ],
    [{ action: 'create_document' }, { modal: 'DocumentFormComponent', params: {}, ...LARGE }],
    [
      { action: 'open_analysis', link },
      { modal: 'AnalysisFinancingFormComponent', params: { leaseCode: '9' }, ...LARGE },
    ],
    [
      { action: 'open_analysis', link: { db_id: 7 } },
      { modal: 'AnalysisFinancingFormComponent', params: { analysisId: 7 }, ...LARGE },
    ],
    [
      { action: 'open_whatsapp_report', url: 'u' },
      {
        modal: 'WhatsAppSendComponent',
        params: { defaultMessage: 'share_property_report_body\n\nu' },
        style: 'whatsapp-sharing-size',
      },
    ],
    [
      { action: 'open_email_report', url: 'u?a=1&b="2"' },
      {
        modal: 'SendEmailComponent',
        params: {
          subject: '',
          body: 'share_property_report_body</br><a href="u?a=1&amp;b=&quot;2&quot;"></br>u?a=1&amp;b=&quot;2&quot;</a></br></br>yours_sincerely,',
          showSignature: true,
        },
        ...LARGE,
      },
    ],
    // By type of record, if there is no known action.
    [
      { action: 'custom', code: '4', link: { type: 'Organization' } },
      { page: 'contacts-page', params: { show: 'organization-4' } },
    ],
    [
      { code: '4', link: { type: 'Property', db_id: 7 } },
      { page: 'properties-page', params: { code: '4', propertyDbId: 7 } },
    ],
    [
      { code: '4', link: { type: 'Lead', db_id: 7 } },
      { page: 'leads-page', params: { code: '4', leadId: 7 } },
    ],
    [
      { link: { type: 'Calendar', db_id: 7 } },
      { modal: 'CalendarItemDetailsComponent', read: 'calendar-item', key: 7, ...SLIM },
    ],
    [
      { link: { type: 'PropertyReserve', db_id: 7 } },
      { modal: 'PropertyReserveDetailsComponent', read: 'property-reserve', key: 7, ...SLIM },
    ],
    [{ action: 'revoke_access', link: { db_id: 'u' } }, undefined],
    [{ action: 'toString' }, undefined],
  ])('%o', (given, expected) => {
    // toMatchObject accepts further fields in the target, so the cases can leave out the params
    // functions and the failure key. It needs an object to compare with, so a missing target has
    // its own check.
    if (expected) expect(target(given, false)).toMatchObject(expected);
    else expect(target(given, false)).toBeUndefined();
  });
});

// The actions for failed uploads now have a target, with app_client_database_id as the _id of the
// page. A property gets the fixed code '0'.
describe('in the installed app', () => {
  // The start of a web app link. Just the part after the # counts, so the last case, which has no
  // #, opens nothing, although its link has the type Lead.
  const app = 'https://app.example/';
  it.each<[Partial<Notification>, unknown]>([
    [
      { action: 'open_lead', app_client_database_id: 'd', code: '4' },
      { page: 'leads-page', params: { _id: 'd', code: '4' } },
    ],
    [
      { action: 'open_organization', app_client_database_id: 'd', type: 'sync_organization' },
      { page: 'contacts-page', params: { _id: 'd', contactType: 'organization' } },
    ],
    [
      { action: 'open_property', app_client_database_id: 'd' },
      { page: 'properties-page', params: { _id: 'd', code: '0' } },
    ],
    // A tapped link has priority over the action and the record.
    [
      { action: 'open_deal', link, innerhtml_link: `${app}#/contacts/person/12` },
      { page: 'contacts-page', params: { show: 'person-12' } },
    ],
    [
      { innerhtml_link: `${app}#/properties/8/serra-azul` },
      { page: 'properties-page', params: { code: '8', database: 'serra-azul' } },
    ],
    [{ innerhtml_link: `${app}#/lead/4` }, { page: 'leads-page', params: { code: '4' } }],
    [{ innerhtml_link: `${app}#/deal/d1` }, { page: 'deal/details', params: { deal_id: 'd1' } }],
    [{ link: { type: 'Lead' }, innerhtml_link: `${app}contacts/person/12` }, undefined],
  ])('%o', (given, expected) => {
    if (expected) expect(target(given, true)).toMatchObject(expected);
    else expect(target(given, true)).toBeUndefined();
  });
});

it('opens a calendar item with everything that its details show', () => {
  // The link alone gives just the key 7; the rest comes from the loaded item. The test therefore
  // calls params itself, as the opener does after loading.
  const calendar = target({ link: { type: 'Calendar', db_id: 7 } }, false) as RecordTarget;
  const item = { type: 'visit', parent: 'p', links: 'l', user: 'u' };
  // The parent becomes the contact, and the type visit becomes the number 3.
  expect(calendar.params(item as never)).toEqual({
    calendar_item: item,
    contact: 'p',
    item_type: 3,
    links: 'l',
    user: 'u',
  });
});
