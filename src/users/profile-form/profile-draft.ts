/*
 * Converts between a stored profile and the flat draft that the form edits. `toDraft` fills every
 * gap so that fields have a value to bind to, and `profileChanges` turns two drafts back into
 * profiles and keeps what differs.
 */
import type { PhoneEntry, RegionalSettings, UserProfile } from '#core/user/user-profile';
import { preparePhones, prepareSocialNetworks, type SocialNetworkEntry } from '#core/utils/contact-entries';
import { differ } from '#core/utils/differ';
import { type Address, fillAddress } from '#settings/inputs/address-fields.component';

type Words = 'firstname' | 'lastname' | 'nickname' | 'email' | 'function' | 'about' | 'license' | 'site';

/** The fields of the profile form. */
export interface ProfileDraft extends Record<Words, string> {
  /** An address, or a new picture as a data URL. */
  profile_image_url: string;
  birthday: string | null;
  phones: readonly PhoneEntry[];
  social_networks: readonly SocialNetworkEntry[];
  address: Address;
  regional_settings: Required<RegionalSettings>;
  password: string;
  newPassword: string;
}

export function toDraft(profile: UserProfile, regional: RegionalSettings): ProfileDraft {
  // Used when the profile has no separate first name. 'Ana Maria Souza' gives 'Ana' and 'Maria
  // Souza'. If there is a first name, the last name comes from its own field and the full name is
  // ignored.
  const [first = '', ...rest] = profile.fullname.split(' ');
  return {
    firstname: profile.firstname || first,
    lastname: profile.firstname ? (profile.lastname ?? '') : rest.join(' '),
    nickname: profile.nickname ?? '',
    email: profile.email,
    function: profile.function ?? '',
    about: profile.about ?? '',
    license: profile.license ?? '',
    site: profile.site ?? '',
    profile_image_url: profile.profile_image_url ?? '',
    birthday: profile.birthday || null,
    phones: profile.phones ?? [],
    social_networks: profile.social_networks ?? [],
    address: fillAddress(profile.address),
    regional_settings: { timezone: '', ...regional },
    password: '',
    newPassword: '',
  };
}

/**
 * Takes the passwords out, so they can't end up among the profile's changes; the form passes them
 * to the save separately.
 */
function toProfile({ password: _, newPassword: __, ...draft }: ProfileDraft): Partial<UserProfile> {
  const [firstname, lastname] = [draft.firstname.trim(), draft.lastname.trim()];
  return {
    ...draft,
    firstname,
    lastname,
    fullname: `${firstname} ${lastname}`.trim(),
    nickname: draft.nickname.trim(),
    email: draft.email.trim(),
    birthday: draft.birthday ?? '',
    phones: preparePhones(draft.phones),
    social_networks: prepareSocialNetworks(draft.social_networks),
  };
}

/**
 * Sends only the edited fields. The user may have changed others meanwhile, and an unset language must go on following
 * the agency's.
 */
export function profileChanges(draft: ProfileDraft, original: ProfileDraft): Partial<UserProfile> {
  // Both drafts take the same path, so trimming and prepared lists don't count as edits. Changing
  // 'Ana Souza' to 'Ana Lima' yields `lastname` and the derived `fullname`, while a blank after
  // 'Ana' yields nothing.
  const before: Record<string, unknown> = toProfile(original);
  const changed = Object.entries(toProfile(draft)).filter(([field, value]) => differ(value, before[field]));
  return Object.fromEntries(changed);
}
