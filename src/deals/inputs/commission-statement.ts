import type { ParamsOf } from '#core/navigation/names';
import type { Deal } from '../deal';
import type { DealPartner } from '../names';

const INTERESTS = { buy: 'sale', rent: 'lease', vacation_rental: 'vacation_rental' };

/** Parameters of the report viewer for the statement of all commissions of a deal. */
export function statementOf(
  { db_id, interest }: Deal,
  contact: DealPartner | null | undefined,
): ParamsOf<'CommissionReportsComponent'> {
  return { dealId: db_id ?? '', commissionStatement: true, contact, interest: INTERESTS[interest] };
}
