import { afterNextInvoice } from '#contracts/next-invoice';
import { holdSoldHome } from '#local/homes/sold-homes';
import { registerOwnerChanges } from '#local/properties/property-hooks';
import type { Services } from '#local/services';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import { enteredSince, keptItems } from '#local/timeline/entered-since';
import { keepRevision, registerRevisedRecords } from '#local/timeline/revisions';
import { namesContract } from '#local/timeline/timeline-parents';
import { tellContract } from './contract-history.ts';
import { contractRecords, RUNNING, type StoredContract } from './contract-records.ts';
import { afterRest, requireSound } from './contract-saving.ts';
import { ContractView } from './contract-view.ts';

/** Restoring an earlier state doesn't undo invoices, so these fields stay as they are now. */
function billed(now: StoredContract, then: StoredContract): Partial<StoredContract> {
  const { has_invoice, current_installment, next_invoice_generate_in } = now;
  const { next_invoice_start_at, next_invoice_end_at, next_invoice_due_date } = now;
  if (!has_invoice && !then.has_invoice) return {};
  const dates = { next_invoice_start_at, next_invoice_end_at, next_invoice_due_date, next_invoice_generate_in };
  return { has_invoice, current_installment, items: itemsLeft(now, then), ...dates };
}

/** The items of the restored state, and those that were entered since then: they are still owed. */
function withNewItems(now: StoredContract, restored: StoredContract): StoredContract {
  const { items } = restored;
  const since = enteredSince(
    now.items,
    items,
    (one, other) => one.db_id === other.db_id,
    // An item gets another key when its count is changed.
    (one, other) => one.description === other.description,
  );
  return { ...restored, items: [...items, ...since] };
}

/** The items of an earlier state that aren't fully billed yet, with their present count. */
function itemsLeft(now: StoredContract, then: StoredContract): StoredContract['items'] {
  let state = then;
  while (state.next_invoice_start_at! < now.next_invoice_start_at!) state = afterNextInvoice(state);
  return then.items.flatMap((item) => {
    const same = [...now.items, ...state.items].find((one) => one.db_id === item.db_id);
    return same ? { ...item, repeat_index: Math.max(item.repeat_index, same.repeat_index) } : [];
  });
}

/** Registers the hooks through which other areas use contracts. */
export function registerHookHandlers(services: Services): void {
  const contracts = contractRecords(services);

  registerDeletionGuard(services, 'contact', (database, id) =>
    contractRecords(services).count(database, { contacts: { has: String(id) }, status: RUNNING })
      ? 'contactHasContract'
      : undefined,
  );
  registerDeletionGuard(services, 'property', (database, property) => {
    const sales = contracts.all(database, { property });
    return sales.some((sale) => sale.has_invoice)
      ? 'propertyHasInvoice'
      : sales.length
        ? 'Property has contract'
        : undefined;
  });
  // When the buyer is entered as the new owner, store the previous owners as the sellers.
  registerOwnerChanges(services, (database, { db_id: property, owners }, before) => {
    for (const { db_id, contract_type, sellers, contacts } of contracts.all(database, { property }))
      if (contract_type === 'sale' && !sellers && contacts.some(({ id }) => owners.some((owner) => owner.id === id)))
        contracts.update(database, db_id, { sellers: before });
  });
  namesContract.set(services, (database, id) => {
    const contract = contracts.get(database, id);
    return contract && { code: contract.code, title: `Contrato ${contract.code}` };
  });
  registerRevisedRecords<StoredContract>(services, 'signature_and_sale', {
    title: (contract) => contract.code,
    columns: ({ code, status, value }) => ({ code, status: `contract_status_${status}`, value }),
    show: (call, contract) => new ContractView(services, call).whole(contract),
    restore: (call, state) => {
      const { database, user } = call;
      requireSound(services, database, state);
      const before = contracts.get(database, state.db_id);
      const restored = contracts.putBack(database, {
        ...(before ? withNewItems(before, { ...state, ...billed(before, state) }) : state),
        // Changes of the checklist create no revisions, so keep the present one.
        ...(before && { checklist: before.checklist }),
        updated_at: new Date().toISOString(),
      });
      const rested = before ? afterRest(services, database, before, restored) : restored;
      const after = holdSoldHome(services, call, rested, before);
      keepRevision(services, database, { kind: 'signature_and_sale', id: after.db_id, before, after, by: user.uid });
      tellContract(services, database, after, 'revision_restored', { by: user.uid });
      const remarks = keptItems(before, state, after);
      return { type: 'signature_and_sale', details: { code: after.code, ...(remarks.length && { remarks }) } };
    },
  });
}
