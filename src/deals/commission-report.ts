/** Requests the statement of a whole deal, or the receipt for one commission or for the agency's share. */
export interface CommissionReportRequest {
  /** "mobile" gets the statement as an HTML page, others as a PDF file. */
  device?: string;
  dealId?: string;
  commissionStatement?: boolean;
  interest?: string;
  /** The key of a single commission. */
  dealCommission?: number | string;
  grossReceipt?: boolean;
}
