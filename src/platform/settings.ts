/**
 * Everything that differs from one installation to the next. The defaults serve the local services;
 * a build or a server replaces them through the page's "settings" block, without touching code.
 */
export interface Settings {
  /** The REST service; its path is "/v1". */
  apiUrl: string;
  /** The identity service. */
  identityUrl: string;
  /** The socket of the document store and the live values. */
  liveUrl: string;
  /** The file store. */
  filesUrl: string;
  /** The places service, which finds addresses. */
  placesUrl: string;
  /** Where Brazil's federal revenue tells whether a taxpayer number is in order. */
  federalRevenueUrl: string;
  /** Makes a browser answer as the installed app, to walk that road while developing. */
  actAsInstalledApp: boolean;
  /** True only in the build for the Apple app store, which offers no sign-up. */
  buildToApple: boolean;
  legalTermsUrl: string;
  privacyTermsUrl: string;
  migrateUrl: string;
  /** The app's pages in the stores. Without one its badge isn't shown, and nobody is asked to rate the app there. */
  androidStoreUrl: string;
  appleStoreUrl: string;
  /** Where the web app stands. The installed app opens links to it in itself. */
  webAppUrl: string;
  /** How the addresses of the link shortener begin. They don't expire, unlike those of report files. */
  shortLinkPrefix: string;
  /** The outside mailing list's form, which takes new users; without it nobody is told. */
  marketingListUrl: string;
  /** The public key of web push, 87 characters of base64url; without one there is no web push. */
  webPushVapidKey: string;
  /** The push service of browsers that run the phone app's push plugin. */
  pushServiceUrl: string;
  /** The support chat's loader script and the website it answers for; without them there is no support chat. */
  supportChatScript: string;
  supportChatWebsite: string;
  /** The visitor tracker's script and account; without them nothing is tracked. */
  trackerScript: string;
  trackerAccount: string;
  /** What the contacts of the insurer and the guarantee firm begin with, where an agency has none of them yet. */
  guaranteeFirms: Partial<Record<'migraSeguros' | 'credPago', { email?: string; phone?: string; picture?: string }>>;
  /** The maps service, whose pages show places and ways to them. */
  mapsUrl: string;
  /** The pictures that maps are made of, by {z}, {x} and {y}; without them markers stand on a plain ground. */
  mapTilesUrl: string;
  /** Whom those pictures must be credited to. */
  mapAttribution: Readonly<{ text: string; url: string }>;
  /** Where the agency's people see a contact in the support chat. */
  supportChatAppUrl: string;
  /** Where an agency adds Kavori to a support chat of its own. */
  supportChatPluginUrl: string;
  /** The automation platform, and the form by which an agency asks for a team there. */
  automationUrl: string;
  automationRequestUrl: string;
  /** The video on how to let Kavori read a site's statistics. */
  analyticsVideoUrl: string;
  /** The help article on when customers are reminded of overdue invoices. */
  billingFlowUrl: string;
  /** The help on paying invoices in installments by credit card. */
  installmentHelpUrl: string;
  /** The help article on notifying people of a document. */
  notifySignersHelpUrl: string;
  /** The help article on the rotation and redistribution of leads. */
  rotationHelpUrl: string;
  /** The host at which users sign in to the network of buildings. */
  oruloUrl: string;
  /** The listing portals' help for advertisers, by the portal's name. */
  portalHelpUrls: Readonly<Record<string, string>>;
  /** Where the accounts of social networks are found; "*" stands for the account. Any other network's account is an address by itself. */
  socialNetworks: Readonly<Record<string, string>>;
  /** The hosts of the service that shows videos: its short links, its page with a player, and its pictures of videos. */
  videoService: Readonly<{ shortLinks: string; player: string; pictures: string }>;
  /** Kavori's own web site, which has the page of the product's updates. */
  makerSiteUrl: string;
  /** Kavori's blog: its name, and the page of its recent posts. */
  newsBlog: Readonly<{ name: string; url: string }>;
  /** Kavori's own accounts in social networks; the name is that of a picture in assets/images. */
  makerAccounts: readonly Readonly<{ name: string; account: string }>[];
  /** The online training, for those who have been given access. */
  trainingUrl: string;
  /** The account that store reviewers sign in with, and the mail domain of Kavori's own people. */
  storeReviewAccount: string;
  ownMailDomain: string;
}

const here = globalThis.location?.origin ?? 'http://localhost';

const defaults: Settings = {
  apiUrl: `${here}/v1`,
  identityUrl: `${here}/identity`,
  liveUrl: `${here.replace(/^http/, 'ws')}/live`,
  filesUrl: `${here}/files`,
  placesUrl: `${here}/v1/places`,
  federalRevenueUrl: 'https://servicos.receita.fazenda.gov.br',
  actAsInstalledApp: false,
  buildToApple: false,
  legalTermsUrl: `${here}/legal/terms.html`,
  privacyTermsUrl: `${here}/legal/privacy.html`,
  migrateUrl: `${here}/legal/migration.html`,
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
  oruloUrl: `${here}/v1/orulo`,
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
  newsBlog: { name: 'Kavori News', url: `${here}/blog/` },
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

export const settings: Readonly<Settings> = { ...defaults, ...given() };
