/** What a commission statement is about: the whole deal, one entry of its split, or what the split leaves. */
export interface CommissionReportRequest {
  /** "mobile" gets the statement as a page instead of a file. */
  device?: string;
  dealId?: string;
  commissionStatement?: boolean;
  interest?: string;
  /** The key of one entry. */
  dealCommission?: number | string;
  grossReceipt?: boolean;
}
