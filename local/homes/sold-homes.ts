import { agreedValue } from '#contracts/contract';
import { addMonths } from '#core/dates/day';
import { contractRecords, type StoredContract } from '#local/contracts/contract-records';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import { holderOf } from './claims.ts';
import { claimOfContract, claimsOn, hasSold } from './home-claims.ts';
import { applyHomeState, requireFree } from './home-state.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/**
 * Call it in the transaction that saves a contract, with the stored record. The contract of a sale holds its property
 * like a won deal, and is refused if the property is taken.
 */
export function holdSoldHome(
  services: Services,
  call: Caller,
  contract: StoredContract,
  before?: StoredContract,
): StoredContract {
  const { database } = call;
  const goesOn = before?.property_id === contract.property_id && before?.status !== 'canceled';
  const offered_again = goesOn ? before?.offered_again : isOfferedAgain(services, call, contract);
  const after = contractRecords(services).update(database, contract.db_id, { offered_again })!;
  if (before?.property_id !== contract.property_id) applyHomeState(services, database, before?.property_id);
  applySale(services, database, after);
  return after;
}

/** Updates the state of the contract's property. A sold one counts at the agreed price, not at the asked one. */
function applySale(services: Services, database: string, contract: StoredContract): void {
  const { property_id } = contract;
  applyHomeState(services, database, property_id);
  if (hasSold(contract))
    propertyRecords(services).update(database, property_id!, { sold_value: agreedValue(contract) });
}

/**
 * Whether a newly entered contract is of a former sale, and the property has been sold since or its buyer offers it now.
 * Such a contract is always accepted, because its payments still have to be billed.
 */
function isOfferedAgain(services: Services, call: Caller, contract: StoredContract): true | undefined {
  const { property_id, status, in_progress } = contract;
  const home = propertyRecords(services).get(call.database, property_id ?? 0);
  if (!home || !hasSold({ ...contract, offered_again: undefined })) return undefined;
  // Contracts that are entered as ended are only for the record.
  if (status === 'ended') return true;
  const claim = claimOfContract(contract);
  if (!in_progress) requireFree(services, call, home, claim, () => [400, 'homeIsHeld']);
  else if (holderOf(claim, claimsOn(services, call.database, home))) return true;
  return isWithBuyer(home, contract) || undefined;
}

/** Whether the buyer of a former sale owns the property by now. For a new one, they may be entered as the owner first. */
const isWithBuyer = (home: StoredProperty, { in_progress, start_at, contacts }: StoredContract): boolean =>
  (in_progress || addMonths(start_at, 1) < agencyDay()) &&
  home.owners.some(({ id }) => contacts.some((buyer) => buyer.id === id));

/** Lets contracts hold their properties that earlier versions have stored. They didn't change the properties' states. */
export function holdEarlierSales(services: Services): void {
  for (const { id: database } of services.documents.find('parameters'))
    services.db.forEach(contractRecords(services).all(database, { property: { from: 1 } }), (contract) => {
      const home = propertyRecords(services).get(database, contract.property_id!);
      if (!home || home.status === 'solded' || !hasSold(contract)) return;
      const offered_again = contract.status === 'ended' || isWithBuyer(home, contract) || undefined;
      applySale(services, database, contractRecords(services).update(database, contract.db_id, { offered_again })!);
    });
}
