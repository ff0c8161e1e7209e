import type { PropertyContactLink } from '#properties/property';
import type { Deal, DealCommission } from '../../deal';
import type { PropertyReserve } from '../../property-reserve';
import { isPresent } from '../entries';

/** Users linked to a property in one of these roles get a part of its commission. */
const EARNING_LINKS = ['realtor', 'indicator', 'listing broker'];

export function newCommission(given: Partial<DealCommission> = {}): DealCommission {
  const empty = { contact: null, function: '', percentage: 0, value: 0, description: '', due_date: null };
  return { ...empty, has_transaction: false, action: 'POST', ...given };
}

/** The proposal for the property that is sold or rented. */
export function getPropertyProposal(reserves: readonly PropertyReserve[]): PropertyReserve | undefined {
  const proposals = reserves.filter(({ proposal, status }) => proposal && status !== 'canceled');
  return (
    proposals.find(({ status }) => status === 'active') ??
    proposals.toSorted((a, b) => Date.parse(b.end) - Date.parse(a.end))[0]
  );
}

export function commissionsOfLinks(
  links: readonly PropertyContactLink[],
  translate: (key: string) => string,
): DealCommission[] {
  return links
    .filter(({ link_type }) => EARNING_LINKS.includes(link_type))
    .map(({ contact_id, contact_code: code = '', contact_type: type, name, profile_image_url = null, link_type }) =>
      newCommission({
        contact: { db_id: String(contact_id), code, type, name, profile_image_url },
        function: translate(link_type),
      }),
    );
}

/** Whether a part of the split isn't booked yet. The income is booked together with the parts. */
export function waitsForBooks({ commissions, generate_financial_income }: Deal, opened: Deal): boolean {
  const hasBookedIncome = opened.generate_financial_income && opened.commissions.some((entry) => entry.has_transaction);
  return (
    (generate_financial_income && !hasBookedIncome) ||
    commissions.some((entry) => isPresent(entry) && !entry.has_transaction)
  );
}
