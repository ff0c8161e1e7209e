/** Why deals are lost, in the agency's own words. A deal keeps the reason's name. */
export interface DealLostReason {
  /** Null until the server knows the reason. */
  db_id: number | null;
  name: string;
  /** Only active reasons are offered. */
  active: boolean;
}

/** Why one deal was lost. */
export interface DealLoss {
  lost_reason: string;
  lost_comment: string;
}

export function fillDealLostReason(reason: Partial<DealLostReason> = {}): DealLostReason {
  return { db_id: reason.db_id ?? null, name: reason.name ?? '', active: reason.active ?? true };
}
