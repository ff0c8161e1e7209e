/*
 * Answers questions about an entry's type, leaving it to isPayout and isFee which types count. The
 * checks combine that answer with at most one more field.
 */
import { Injectable } from '@angular/core';
import { isFee, isPayout } from './entry-kinds';
import type { LandlordTransaction } from './landlord-account';

type Kind = Pick<LandlordTransaction, 'transaction_type'>;

/** Distinguishes the types of entries in landlord accounts. */
@Injectable({ providedIn: 'root' })
export class LandlordTransactionUtilsService {
  isOnlending(transaction: Kind): boolean {
    return isPayout(transaction);
  }

  /**
   * A status that is null, missing or empty means no error; any other text counts, such as
   * 'Recusado'.
   */
  isOnlendingWithError(transaction: Kind & Partial<Pick<LandlordTransaction, 'status'>>): boolean {
    return this.isOnlending(transaction) && !!transaction.status;
  }

  /**
   * True for a payout whose operation id is null, missing or empty.
   */
  isOnlendingWithoutOperationId(
    transaction: Kind & Partial<Pick<LandlordTransaction, 'transaction_operation_id'>>,
  ): boolean {
    return this.isOnlending(transaction) && !transaction.transaction_operation_id;
  }

  isManagementFee(transaction: Kind): boolean {
    return isFee(transaction);
  }
}
