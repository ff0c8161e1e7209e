/*
 * Holds the answers of a sign-up in three parts and helps to prefill the first. emptyAnswers makes
 * the starting state, fillProfile returns a new profile with the known data laid over it, and
 * suggestNickname derives a nickname from the names. Names that come from known data have to be
 * filled in before a nickname is suggested.
 */
import type { PhoneEntry, UserProfile } from '#core/user/user-profile';
import { foldAccents } from '#core/texts/fold-accents';

/** The new user's data in the first step. */
export interface SignupUser {
  firstname: string;
  lastname: string;
  nickname: string;
  /** The first one is required. */
  phones: PhoneEntry[];
  gender: 'male' | 'female';
  /** A data URL, because the photo can only be uploaded after the sign-in. */
  profile_image_url: string;
}

export interface Credentials {
  password: string;
  confirmation: string;
}

/** Settings of the new agency. The answers are translation keys. */
export interface InitialConfig {
  account_type: string;
  amount_people: string;
  lease_management: boolean;
  sales_launches: boolean;
  sales_third_party: boolean;
  other_software: string;
  comments: string;
  terms_accepted: boolean;
}

export interface SignupAnswers {
  profile: SignupUser;
  userPassword: Credentials;
  initialConfig: InitialConfig;
}

export const ACCOUNT_TYPES = ['independent_broker', 'owner_real_estate', 'estate_agent', 'management_own', 'saas'];
export const AMOUNTS_OF_PEOPLE = [
  'only_me',
  '0_5_people',
  '6_10_people',
  '11_20_people',
  '21_50_people',
  '51_99_people',
  'over_100_people',
];

/**
 * Builds new objects on each call, so edits to one set of answers don't reach another.
 * amount_people starts on an entry of AMOUNTS_OF_PEOPLE, while account_type starts empty.
 */
export function emptyAnswers(): SignupAnswers {
  return {
    profile: {
      firstname: '',
      lastname: '',
      nickname: '',
      phones: [{ country_code: '+55', alpha2Code: 'br', number: '', type: 'cellphone' }],
      gender: 'male',
      profile_image_url: '',
    },
    userPassword: { password: '', confirmation: '' },
    initialConfig: {
      account_type: '',
      amount_people: '0_5_people',
      lease_management: false,
      sales_launches: false,
      sales_third_party: false,
      other_software: '',
      comments: '',
      terms_accepted: false,
    },
  };
}

/** Adds the data that is already known. */
export function fillProfile(profile: SignupUser, known: Partial<UserProfile>): SignupUser {
  // The fallback for an empty or absent firstname or lastname: "Ana Maria Souza" gives "Ana" and
  // "Maria Souza".
  const [first = '', ...others] = known.fullname?.split(' ') ?? [];
  return {
    ...profile,
    firstname: known.firstname || first,
    lastname: known.lastname || others.join(' '),
    nickname: known.nickname ?? '',
    phones: known.phones?.length ? known.phones : profile.phones,
    gender: known.gender === 'female' ? 'female' : profile.gender,
    profile_image_url: known.profile_image_url ?? '',
  };
}

/** "vera.lucia" for Vera Lúcia. */
export function suggestNickname({ firstname, lastname }: SignupUser): string {
  // The pattern matches no capitals, so it relies on foldAccents to return lower case.
  const words = foldAccents(`${firstname} ${lastname}`).match(/[a-z0-9]+/g) ?? [];
  // "Ana Maria Souza" gives "ana.souza". The Set keeps a single word from appearing twice, and
  // without words the result is ''.
  return [...new Set([words[0], words.at(-1)])].filter(Boolean).join('.');
}
