import { Injectable } from '@angular/core';
import type { LandlordTransaction } from './landlord-account';

type Kind = Pick<LandlordTransaction, 'transaction_type'>;

/** Distinguishes the types of entries in landlord accounts. */
@Injectable({ providedIn: 'root' })
export class LandlordTransactionUtilsService {
  isOnlending({ transaction_type }: Kind): boolean {
    return transaction_type === 'onlending' || transaction_type === 'onlending_beneficiary';
  }

  isOnlendingWithError(transaction: Kind & Partial<Pick<LandlordTransaction, 'status'>>): boolean {
    return this.isOnlending(transaction) && !!transaction.status;
  }

  isOnlendingWithoutOperationId(
    transaction: Kind & Partial<Pick<LandlordTransaction, 'transaction_operation_id'>>,
  ): boolean {
    return this.isOnlending(transaction) && !transaction.transaction_operation_id;
  }

  isManagementFee({ transaction_type }: Kind): boolean {
    return transaction_type === 'management_fee' || transaction_type === 'first_management_fee';
  }
}
