/*
 * Creates, changes and removes contracts. Each operation checks the request first and then, in one
 * transaction, writes the record, updates the state of the home, and adds a history entry and a
 * revision. Creating and changing can also generate invoices at once, after the contract itself is
 * stored. A change additionally works out whether a new price counts as a readjustment, and which
 * periods are skipped because the contract rested.
 */
import type { Contract } from '#contracts/contract';
import { isOver } from '#contracts/contract-enums';
import { lastDayWhenEnded } from '#contracts/last-invoices';
import { fillParameters } from '#core/agency/fill-parameters';
import { contactRecords } from '#local/contacts/contact-records';
import { requireLinkable } from '#local/contacts/contact-rights';
import { applyHomeState } from '#local/homes/home-state';
import { enteredWithPrice, withPrice } from '#local/leases/billing/readjustment';
import { holdSoldHome } from '#local/homes/sold-homes';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyParameters } from '#local/settings/parameters';
import { keepRevision, statesOf } from '#local/timeline/revisions';
import { contentOf, isOutdated } from './contract-changes.ts';
import { tellContract } from './contract-history.ts';
import { contractRecords, type StoredContract } from './contract-records.ts';
import { behindRests, ifActive, inactiveSince, restsAfter } from './contract-rests.ts';
import { newChecklist } from './contract-checklist.ts';
import { readjustContract } from './contract-readjustment.ts';
import { nextInvoiceOf, writeLastInvoices, writeNextInvoice } from './contract-invoices.ts';
import { billedOfContract, hasInvoices } from './contract-hooks.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;
type Content = ReturnType<typeof contentOf>;

const peopleOf = ({ contacts }: Pick<Content, 'contacts'>): number[] => contacts.map(({ id }) => id);

/** The previous owners of the sold property. The buyer may already be entered as its owner. */
function sellersOf(
  services: Services,
  database: string,
  { property_id, contacts }: Pick<Content, 'property_id' | 'contacts'>,
): StoredContract['sellers'] {
  // The first contact is the payer.
  const isBought = ({ owners }: StoredProperty): boolean => owners.some(({ id }) => id === contacts[0]?.id);
  // Sellers are stored only if the buyer already owns the home. Otherwise its present owners are
  // still the sellers.
  const home = property_id ? propertyRecords(services).get(database, property_id) : undefined;
  if (!home || !isBought(home)) return undefined;
  // Takes the last state without the buyer among the owners. If the owners were A, then A and C,
  // then the buyer, the sellers are A and C.
  const states = statesOf<StoredProperty>(services, database, 'property', home.db_id);
  return states.findLast(({ state }) => !isBought(state))?.state.owners;
}

/** What the agency usually charges, for clients that couldn't read its parameters. */
function usualCharges(services: Services, database: string): Partial<Contract> {
  const { contract } = fillParameters(agencyParameters(services, database));
  return {
    interest_percent_late_payment: contract.interest_percent,
    fine_percent_late_payment: contract.late_payment_fine_percent,
    next_invoice_generate_days_before: contract.billing_days,
  };
}

export function createContract(services: Services, call: Caller, sent: Partial<Contract>): StoredContract {
  const { database, user } = call;
  // `sent` comes last, so the client's own charges win over the usual ones.
  const content = contentOf({ ...usualCharges(services, database), ...sent });
  requireLinkable(services, call, peopleOf(content));
  requireSound(services, database, content);
  // Both times must be equal, because `restsOf` recognizes a contract that is unchanged since its
  // entry by that.
  const now = new Date().toISOString();
  const origin = { created_by: user.uid, created_at: now, updated_at: now };
  const sellers = sellersOf(services, database, content);
  const begun = {
    ...(sellers && { sellers }),
    source: 'kavori',
    has_invoice: false,
    checklist: newChecklist(content.contract_type),
    readjustments: [],
  };
  return services.db.transaction(() => {
    // `begun` and `origin` come after the content so that nothing sent can replace them.
    const made = contractRecords(services).insert(database, { ...content, ...begun, ...origin });
    // The later steps need the contract that `holdSoldHome` returns, not `made`.
    const stored = holdSoldHome(services, call, made);
    tellContract(services, database, stored, 'contract_created', { by: user.uid });
    keepRevision(services, database, { kind: 'signature_and_sale', id: stored.db_id, after: stored, by: user.uid });
    return sent.next_invoice === 'generate_now' ? writeNow(services, call, stored) : stored;
  });
}

export function changeContract(
  services: Services,
  call: Caller,
  before: StoredContract,
  sent: Partial<Contract>,
): StoredContract {
  const { database, user } = call;
  // The sent fields are applied to the contract as it would go on if it were active today, so its
  // next period already lies behind the rests.
  const typed = contentOf(sent, ifActive(before));
  const content = { ...typed, ...newPrice(services, database, before, typed) };
  requireLinkable(services, call, peopleOf(content), peopleOf(before));
  requireSound(services, database, content);
  return services.db.transaction(() => {
    const changed = contractRecords(services).update(database, before.db_id, {
      ...content,
      updated_at: new Date().toISOString(),
    })!;
    // The rests are stored first, so that the home, the history and the revision all get the final
    // contract.
    const after = holdSoldHome(services, call, afterRest(services, database, before, changed), before);
    tellChanges(services, database, before, after, user.uid);
    keepRevision(services, database, { kind: 'signature_and_sale', id: after.db_id, before, after, by: user.uid });
    if (sent.next_invoice !== 'generate_now') return after;
    // A contract that was over before gets no more invoices. One that this change ends gets its
    // last invoices, up to the day since which it hasn't been running or, if it ran until now, the
    // day from `lastDayWhenEnded`. An empty day means that it never ran, and `??` keeps it.
    if (isOver(after)) {
      if (isOver(before)) return after;
      const last = inactiveSince(before) ?? lastDayWhenEnded(after, before, agencyDay());
      return writeLastInvoices(services, database, after, user.uid, last);
    }
    // An outdated request still saves its changes but generates no invoice.
    return isOutdated(sent, before) ? after : writeNow(services, call, after);
  });
}

/**
 * Treats a changed price as a readjustment and returns the fields to store with it, or nothing if
 * the price is the same, the contract is billed by day or its type changes.
 */
function newPrice(
  services: Services,
  database: string,
  before: StoredContract,
  content: Content,
): Partial<StoredContract> {
  // For a sale the total counts: 120000 in 120 installments of 1000 instead of 100 of 1200 is the
  // same price.
  const { contract_type, value, monthly_value } = content;
  // Another number of installments doesn't change what a home costs.
  const isSame = contract_type === 'sale' ? value === before.value : monthly_value === before.monthly_value;
  if (isSame || contract_type === 'daily_signature' || contract_type !== before.contract_type) return {};
  // Without a registered hook, no period counts as billed.
  const billed = (billedOfContract.get(services)?.(database, before.db_id) ?? []).map(
    ({ period }) => period?.next_invoice_start_at ?? '',
  );
  const entered = enteredWithPrice(before, content);
  // The readjustment functions read the price from `value`, which in a contract is the total, so
  // the monthly value takes its place.
  const rent = { ...before, value: before.monthly_value };
  // This `initial_value` is based on the monthly price, so it only signals that one is to be
  // stored. The stored amount is a total: the one entered, else the earlier one, else the value
  // before this change.
  const { initial_value, ...price } = withPrice(rent, monthly_value, billed, entered);
  return {
    ...price,
    ...(initial_value && { initial_value: entered.initial_value || before.initial_value || before.value }),
  };
}

export function removeContract(services: Services, { database, user }: Caller, contract: StoredContract): void {
  // Checks the contract's own flag as well as the hook, which may not be registered.
  if (contract.has_invoice || hasInvoices.get(services)?.(database, contract.db_id)) refuse(400, 'contractHasInvoice');
  services.db.transaction(() => {
    contractRecords(services).remove(database, contract.db_id);
    // Runs after the removal, so that the home's state no longer depends on this contract.
    applyHomeState(services, database, contract.property_id);
    tellContract(services, database, contract, 'contract_deleted', { by: user.uid });
    keepRevision(services, database, {
      kind: 'signature_and_sale',
      id: contract.db_id,
      before: contract,
      by: user.uid,
    });
  });
}

/** Refuses contracts that can't be billed. */
export function requireSound(
  services: Services,
  database: string,
  { contract_type, value, monthly_value, daily_value, start_at, end_at, ...content }: Content,
): void {
  // The first failed check decides the message.
  if (!content.contacts.length) refuse(400, 'partyMissing');
  if (content.contacts.some(({ id }) => !contactRecords(services).get(database, id))) refuse(400, 'contactNotFound');
  // Only a sale needs an existing property.
  const sold = content.property_id && propertyRecords(services).get(database, content.property_id);
  if (contract_type === 'sale' && !sold) refuse(400, 'soldHomeMissing');
  // Written as a negation so that `NaN` and missing values are refused too, which `value <= 0`
  // would let through.
  if (!(value > 0)) refuse(400, 'contractValueMissing');
  if (contract_type === 'daily_signature' ? !(daily_value > 0) : !(monthly_value > 0))
    refuse(
      400,
      `'${contract_type === 'daily_signature' ? 'daily_value' : 'monthly_value'}' should be greater than zero.`,
    );
  // A contract may begin and end on the same day.
  if (end_at < start_at) refuse(400, 'endsBeforeStart');
}

function writeNow(services: Services, { database, user }: Caller, contract: StoredContract): StoredContract {
  if (!nextInvoiceOf(contract)) refuse(400, 'noFurtherInvoices');
  // Readjusts first, because the invoice has to carry the price that is due by today.
  return writeNextInvoice(services, database, readjustContract(services, database, contract, agencyDay()), user.uid);
}

/** Stores when the contract rested, and skips that time if the contract becomes active again. */
export function afterRest(
  services: Services,
  database: string,
  before: StoredContract,
  contract: StoredContract,
): StoredContract {
  // `restsAfter` needs the status before the change to tell whether a rest begins or ends. If a
  // contract rested from 2024-03-10 and becomes active on 2024-05-05, a next period of 2024-04-01
  // to 2024-04-30 is skipped, but the one from 2024-05-01 is billed.
  const rested = { ...contract, rests: restsAfter(before, contract.status) };
  const after = contract.status === 'active' ? behindRests(rested) : rested;
  return contractRecords(services).update(database, contract.db_id, after)!;
}

function tellChanges(
  services: Services,
  database: string,
  before: StoredContract,
  after: StoredContract,
  by: string,
): void {
  if (after.status !== before.status)
    tellContract(services, database, after, `contract_became_${after.status}`, { by });
  const money = agencyMoney(services, database);
  const price = ({ contract_type, daily_value, monthly_value }: StoredContract): string =>
    money(contract_type === 'daily_signature' ? daily_value : monthly_value);
  // Compares the formatted prices, so the history never shows a change between two amounts that
  // look the same.
  if (price(before) !== price(after))
    tellContract(services, database, after, 'contract_value_changed', {
      by,
      content: `${price(before)} → <b>${price(after)}</b>`,
    });
}
