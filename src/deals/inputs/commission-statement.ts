import type { ParamsOf } from '#core/navigation/names';
import type { Deal } from '../deal';
import type { DealPartner } from '../names';

const INTERESTS = { buy: 'sale', rent: 'lease', vacation_rental: 'vacation_rental' };

/** What the report viewer needs for the statement of all of a deal's commissions. */
export function statementOf(
  { db_id, interest }: Deal,
  contact: DealPartner | null | undefined,
): ParamsOf<'CommissionReportsComponent'> {
  return { dealId: db_id ?? '', commissionStatement: true, contact, interest: INTERESTS[interest] };
}
