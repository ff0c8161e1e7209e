/*
 * Makes an agency's settings restorable as one record per database. A restore replaces users who
 * have handed over their work, writes the whole document, lets the accounts follow and then stores
 * a new revision.
 */
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { renamedInParameters } from '#local/financial/categories';
import type { Services } from '#local/services';
import { agencyParameters, letAccountsFollow, replaceUsers } from '#local/settings/parameters';
import { successorOf } from '#local/users/hand-over';
import { keepRevision, registerRevisedRecords } from './revisions.ts';

/** The name of the settings screen for each group of parameters. */
const SECTIONS: Readonly<Record<string, string>> = {
  real_estate_data: 'real_estate_edit',
  codes: 'codes',
  rental: 'lease_standards_and_invoice',
  invoice: 'lease_standards_and_invoice',
  contract: 'sales_standards',
  digital_real_estate: 'digital_real_estate',
  site_params: 'site_settings',
  watermark: 'watermark',
  block_duplicate_contacts: 'contacts',
  save_calendar_when_send_whatsapp: 'whatsapp',
};

export function registerParameterRevisions(services: Services): void {
  registerRevisedRecords<AgencyParameters>(services, 'parameters', {
    title: (parameters) => parameters.real_estate_data?.trade_mark ?? '',
    // Only the first changed field names the section: a change of "rental" and "site_params", in
    // this order, is listed under "lease_standards_and_invoice".
    columns: (_, [group = '']) => ({ parameters_section: SECTIONS[group] ?? '' }),
    show: (_, parameters) => parameters,
    renamed: renamedInParameters,
    restore: ({ database, user }, state) => {
      // Must be read before the document is overwritten: the owner, the former trade mark and the
      // comparison for the revision all come from it.
      const before = agencyParameters(services, database);
      const settings = replaceUsers(services, state, (uid) => successorOf(services, database, uid));
      // The agency's owner isn't a setting, so it isn't restored.
      const after = { ...settings, database, namespace_administrator: before.namespace_administrator };
      services.documents.set('parameters', database, after);
      letAccountsFollow(services, database, before.real_estate_data?.trade_mark);
      // The database serves as the record's id, since each has a single set of parameters.
      keepRevision(services, database, { kind: 'parameters', id: database, before, after, by: user.uid });
      return { type: 'parameters', details: {} };
    },
  });
}
