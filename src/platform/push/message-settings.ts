import { settings } from '../settings';

/** What notifications and push add to the settings of an installation; the page's "settings" block holds them as well. */
interface MessageSettings {
  /** Where the web app stands. The installed app opens links to it in itself. */
  webAppUrl: string;
  /** How the addresses of the link shortener begin. They don't expire, unlike those of report files. */
  shortLinkPrefix: string;
  /** The push service of browsers that run the phone app's push plugin. */
  pushServiceUrl: string;
}

const defaults: MessageSettings = { webAppUrl: globalThis.location?.origin ?? '', shortLinkPrefix: '', pushServiceUrl: '' };

export const messageSettings: Readonly<MessageSettings> = { ...defaults, ...settings };
