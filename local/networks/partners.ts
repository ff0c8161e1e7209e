import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { UserProfile } from '#core/user/user-profile';
import type { Services } from '#local/services';

export interface Partner {
  name: string;
  profile_image: string;
}

/** The name and picture of an agency, as partners see them. */
export function partnerOf({ documents }: Pick<Services, 'documents'>, database: string): Partner {
  const {
    trade_mark,
    company_name,
    logotype_image_url = '',
  } = documents.get<AgencyParameters>('parameters', database)?.real_estate_data ?? {};
  return { name: trade_mark || company_name || database, profile_image: logotype_image_url };
}

/** Used as the user when partners read an agency's records, so that none of them counts as their own. */
export const nobody: UserProfile = {
  uid: '',
  email: '',
  fullname: '',
  database: '',
  databases: [],
  databases_config: [],
};
