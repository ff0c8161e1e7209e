import { settings } from '#platform/settings';
import { version } from '../../../package.json';

/** Values that are fixed when the app is built. */
export const AppConstants = {
  VERSION: version,
  LEGALTERMSURL: settings.legalTermsUrl,
  PRIVACYTERMSURL: settings.privacyTermsUrl,
  MIGRATEURL: settings.migrateUrl,
  BUILD_TO_APPLE: settings.buildToApple,
  WEB_PUSH_VAPID_KEY: settings.webPushVapidKey,
} as const;
