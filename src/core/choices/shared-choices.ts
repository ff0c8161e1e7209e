import { textChoice } from './local-choices';

/** The agency that requests name in their header. Signing out empties it. */
export const currentDatabase = textChoice('x_current_database', 'device');
export const accountType = textChoice('account_type', 'device');
/** A locale such as "pt-BR", from the user's or the agency's regional settings. */
export const userLanguage = textChoice('user_language', 'device');
export const userLocal = textChoice('user_local', 'device');
export const userTimezone = textChoice('user_timezone', 'device');
/** Not empty while the user is creating a new agency account. */
export const newAccount = textChoice('newAccount', 'device');
export const currentPushToken = textChoice('currentPushToken', 'device');
export const agencyLanguage = textChoice('parameters_language', 'agency');
export const agencyCountry = textChoice('parameters_country', 'agency');
export const agencyCurrency = textChoice('parameters_currency', 'agency');
export const supportChatRefresh = textChoice('support_chat_refresh', 'run');
