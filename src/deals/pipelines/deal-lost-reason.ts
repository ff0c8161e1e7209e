/** A reason for losing deals, defined by the agency. Deals store its name. */
export interface DealLostReason {
  /** Null until the server knows the reason. */
  db_id: number | null;
  name: string;
  active: boolean;
}

export interface DealLoss {
  lost_reason: string;
  lost_comment: string;
}

export function fillDealLostReason(reason: Partial<DealLostReason> = {}): DealLostReason {
  return { db_id: reason.db_id ?? null, name: reason.name ?? '', active: reason.active ?? true };
}
