import { pictureAt } from '#core/files/picture-size';
import { fill } from '#core/utils/fill';
import type { FilledRealEstate, LegalEntry, RealEstate } from './real-estate';

/** The agency's data with every field filled, for its form. */
export function fillRealEstate(data: RealEstate): FilledRealEstate {
  const { database: _database, cities: _cities, users: _users, ...own } = data;
  return fill<FilledRealEstate>(
    {
      company_type: null,
      trade_mark: '',
      company_name: '',
      legal_information: [],
      email: [],
      phone: [],
      site: '',
      social_networks: [],
      zip_code: '',
      address: '',
      address_complement: '',
      neighborhood: '',
      city: '',
      state: '',
      country: '',
      latitude: null,
      longitude: null,
      open_at: '',
      closed_at: '',
      description: '',
      logotype_image_url: '',
      regional_settings: null,
    },
    own,
  );
}

/** The legal entries that apply to the type of agency, company or person. */
export function legalEntries({
  legal_information,
  company_type,
}: Pick<FilledRealEstate, 'legal_information' | 'company_type'>): LegalEntry[] {
  return legal_information.filter((entry) => entry.company_type === 'all' || entry.company_type === company_type);
}

/** Translation keys for the labels of the agency's two names. They differ for companies and persons. */
export function nameLabels({ company_type }: Pick<FilledRealEstate, 'company_type'>): {
  trade_mark: string;
  company_name: string;
} {
  const kind = company_type?.replace(' ', '') ?? 'legalentity';
  return { trade_mark: `${kind}_trademark`, company_name: `${kind}_name` };
}

/** The logo at the size that page headers show. A logo that isn't uploaded yet keeps its address. */
export function logoAddress(address: string): string {
  return pictureAt(address, 180);
}
