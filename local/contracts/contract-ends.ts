import { escapeHtml } from '#core/markup/escape-html';
import { contactRecords } from '#local/contacts/contact-records';
import { readerFor } from '#local/leases/lease-notices';
import { notify } from '#local/notifications/notifications';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { tellContract } from './contract-history.ts';
import { contractRecords, hasRunOut } from './contract-records.ts';

/** Ends the contracts that have run out, and notifies the users who entered them. */
export function endContracts(services: Services, database: string, today = agencyDay()): void {
  const records = contractRecords(services);
  services.db.forEach(records.all(database, { status: 'active', end: { from: '1', to: today } }), (contract) => {
    if (!hasRunOut(contract, today)) return;
    // It wasn't stopped: if it is extended later, the time since then is billed.
    const ended = records.update(database, contract.db_id, { status: 'ended', rests: contract.rests ?? [] })!;
    tellContract(services, database, ended, 'contract_became_ended');
    const customer = contactRecords(services).get(database, contract.contacts[0]?.id ?? 0);
    notify(services, database, readerFor(services, database, contract), {
      type: 'system',
      title: 'contract_has_run_out',
      description: escapeHtml(customer?.name ?? ''),
      action: 'open_contract',
      link: { type: 'Contract', code: contract.code },
    });
  });
}
