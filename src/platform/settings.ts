/**
 * Everything that differs between installations. The defaults serve the local services; the page's "settings" block
 * replaces them, so that no code has to change.
 */
export interface Settings {
  /** The REST service; its path is "/v1". */
  apiUrl: string;
  identityUrl: string;
  /** The WebSocket of the document store and the live values. */
  liveUrl: string;
  filesUrl: string;
  /** The places service, which finds addresses. */
  placesUrl: string;
  /** The federal revenue's site, which shows whether a CPF or CNPJ is in order. */
  federalRevenueUrl: string;
  /** Makes any browser behave as the installed app, for development and walks. */
  actAsInstalledApp: boolean;
  /** True only in the build for the Apple app store, which offers no sign-up. */
  buildToApple: boolean;
  legalTermsUrl: string;
  privacyTermsUrl: string;
  migrateUrl: string;
  /** The app's pages in the stores. Without one, its badge and the request to rate the app are hidden. */
  androidStoreUrl: string;
  appleStoreUrl: string;
  /** The address of the web app. The installed app opens links to it inside itself. */
  webAppUrl: string;
  /** The start of addresses from the link shortener. They don't expire, unlike those of report files. */
  shortLinkPrefix: string;
  /** The form of the mailing list that new users join; empty for none. */
  marketingListUrl: string;
  /** The VAPID public key for web push, 87 characters of base64url; without it there is no web push. */
  webPushVapidKey: string;
  /** The push service for browsers that have the phone app's push plugin. */
  pushServiceUrl: string;
  /** The script of the support chat and the id of the website there; without them there is no support chat. */
  supportChatScript: string;
  supportChatWebsite: string;
  /** The script and the account of the visitor tracker; without them nothing is tracked. */
  trackerScript: string;
  trackerAccount: string;
  /** First values for the contacts of the insurer and the guarantee firm, in agencies that don't have them yet. */
  guaranteeFirms: Partial<Record<'migraSeguros' | 'credPago', { email?: string; phone?: string; picture?: string }>>;
  /** The maps service, which shows places and directions. */
  mapsUrl: string;
  /** The map tiles, with {z}, {x} and {y}; without them maps show markers on a plain ground. */
  mapTilesUrl: string;
  /** The attribution that the provider of the tiles requires. */
  mapAttribution: Readonly<{ text: string; url: string }>;
  /** Where an agency's users see a contact in the support chat. */
  supportChatAppUrl: string;
  /** The page for adding Kavori to an agency's own support chat. */
  supportChatPluginUrl: string;
  /** The automation platform, and the form for requesting a team there. */
  automationUrl: string;
  automationRequestUrl: string;
  /** A video that shows how to give Kavori access to a site's statistics. */
  analyticsVideoUrl: string;
  /** Help: when customers are reminded of overdue invoices. */
  billingFlowUrl: string;
  /** Help: paying invoices in installments by credit card. */
  installmentHelpUrl: string;
  /** Help: notifying people of a document. */
  notifySignersHelpUrl: string;
  /** Help: rotation and redistribution of leads. */
  rotationHelpUrl: string;
  /** Where users sign in to the network of buildings. */
  oruloUrl: string;
  /** Help of the listing portals for advertisers, by the portal's name. */
  portalHelpUrls: Readonly<Record<string, string>>;
  /**
   * Profile addresses in social networks; "*" stands for the account. In other networks the account is a whole address.
   */
  socialNetworks: Readonly<Record<string, string>>;
  /** The hosts of the video service: for short links, for the player and for preview pictures. */
  videoService: Readonly<{ shortLinks: string; player: string; pictures: string }>;
  /** Kavori's web site, with the page of product updates. */
  makerSiteUrl: string;
  /** Kavori's blog: its name, and the page of recent posts. */
  newsBlog: Readonly<{ name: string; url: string }>;
  /** Kavori's accounts in social networks; `name` is also that of a picture in assets/images. */
  makerAccounts: readonly Readonly<{ name: string; account: string }>[];
  /** The online training, for users with access to it. */
  trainingUrl: string;
  /** The account of app store reviewers, and the mail domain of Kavori's staff. */
  storeReviewAccount: string;
  ownMailDomain: string;
}

/** The folder of the client's own pages, which may lie below a path. */
const here = globalThis.document?.baseURI ?? 'http://localhost/';

const defaults: Settings = {
  apiUrl: '/v1',
  identityUrl: '/identity',
  liveUrl: '/live',
  filesUrl: '/files',
  placesUrl: '/v1/places',
  federalRevenueUrl: 'https://servicos.receita.fazenda.gov.br',
  actAsInstalledApp: false,
  buildToApple: false,
  legalTermsUrl: `${here}legal/terms.html`,
  privacyTermsUrl: `${here}legal/privacy.html`,
  migrateUrl: `${here}legal/migration.html`,
  androidStoreUrl: '',
  appleStoreUrl: '',
  webAppUrl: here,
  shortLinkPrefix: '',
  marketingListUrl: '',
  webPushVapidKey: '',
  pushServiceUrl: '',
  supportChatScript: '',
  supportChatWebsite: '',
  trackerScript: '',
  trackerAccount: '',
  guaranteeFirms: {},
  mapsUrl: 'https://www.google.com/maps',
  mapTilesUrl: 'https://tile.openstreetmap.org/{z}/{x}/{y}.png',
  mapAttribution: { text: '© OpenStreetMap contributors', url: 'https://www.openstreetmap.org/copyright' },
  supportChatAppUrl: 'https://app.crisp.chat',
  supportChatPluginUrl: 'https://ajuda.kavori.exemplo/chat',
  automationUrl: 'https://automacoes.exemplo',
  automationRequestUrl: 'https://ajuda.kavori.exemplo/automacoes',
  analyticsVideoUrl: 'https://ajuda.kavori.exemplo/estatisticas',
  billingFlowUrl: 'https://ajuda.kavori.exemplo/regua-de-cobranca',
  installmentHelpUrl: 'https://ajuda.kavori.exemplo/parcelamento',
  notifySignersHelpUrl: 'https://ajuda.kavori.exemplo/notificar-documento',
  rotationHelpUrl: 'https://ajuda.kavori.exemplo/rodizio',
  oruloUrl: '/v1/orulo',
  portalHelpUrls: { ZAP: 'https://portais.exemplo/zap/ajuda', VivaReal: 'https://portais.exemplo/vivareal/ajuda' },
  socialNetworks: {
    Facebook: 'https://www.facebook.com/*',
    Twitter: 'https://twitter.com/*',
    Instagram: 'https://www.instagram.com/*',
    Pinterest: 'https://www.pinterest.com/*',
    Youtube: 'https://www.youtube.com/*',
    LinkedIn: 'https://www.linkedin.com/company/*',
    Skype: 'skype:*?call',
    TikTok: 'https://www.tiktok.com/@*',
    Threads: 'https://www.threads.net/@*',
    X: 'https://x.com/*',
  },
  videoService: { shortLinks: 'youtu.be', player: 'www.youtube.com', pictures: 'img.youtube.com' },
  makerSiteUrl: here,
  newsBlog: { name: 'Kavori News', url: `${here}blog/` },
  makerAccounts: ['instagram', 'facebook', 'youtube', 'linkedin'].map((name) => ({
    name,
    account: `https://redes.kavori.exemplo/${name}`,
  })),
  trainingUrl: 'https://academia.kavori.exemplo',
  storeReviewAccount: 'review@kavori.local',
  ownMailDomain: 'kavori.local',
};

function given(): Partial<Settings> {
  const block = globalThis.document?.getElementById('settings')?.textContent;
  return block?.trim() ? (JSON.parse(block) as Partial<Settings>) : {};
}

/** Paths are added to these addresses. */
const bases = ['apiUrl', 'identityUrl', 'filesUrl', 'placesUrl', 'oruloUrl', 'webAppUrl', 'makerSiteUrl'] as const;

/** Reads the addresses of services as browsers read links on the page. Leaves wrong ones as they are. */
export function withWholeAddresses(given: Settings, page: string): Settings {
  const whole = (address: string): string => {
    // Not `URL.parse`, which Safari lacks before version 18: the client wouldn't start there.
    try {
      return new URL(address, page).href;
    } catch {
      return address;
    }
  };
  const all = { ...given, liveUrl: whole(given.liveUrl).replace(/^http/, 'ws') };
  for (const name of bases) all[name] = whole(all[name]).replace(/\/$/, '');
  return all;
}

export const settings: Readonly<Settings> = withWholeAddresses({ ...defaults, ...given() }, here);
