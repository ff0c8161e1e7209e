import { settings } from '#platform/settings';

const { shortLinks, player, pictures } = settings.videoService;
const HOST = player.replace(/^www\./, '');

/** Parses a typed web address, with or without its scheme; undefined for any other text. */
export function webLink(typed: string): URL | undefined {
  const text = typed.trim();
  const url = /\s/.test(text) ? null : URL.parse(/^[a-z]+:/i.test(text) ? text : `https://${text}`);
  return url && /^https?:$/.test(url.protocol) && url.hostname.includes('.') ? url : undefined;
}

/** The key of the video in a YouTube address; empty for any other address. */
function getKeyFromYoutubeUrl(typed: string): string {
  const url = webLink(typed);
  if (!url) return '';
  if (url.hostname === shortLinks) return /^\/([\w-]+)/.exec(url.pathname)?.[1] ?? '';
  if (!`.${url.hostname}`.endsWith(`.${HOST}`)) return '';
  return /(?:[?&]v=|v%3D|\/(?:vi?|embed|shorts|live)\/)([\w-]+)/.exec(url.pathname + url.search)?.[1] ?? '';
}

/** The address to store: a short link for "shorts", otherwise the typed one. Empty if it is no video. */
export function videoAddress(typed: string): string {
  const address = (getKeyFromYoutubeUrl(typed) && webLink(typed)?.href) || '';
  const last = address.slice(address.lastIndexOf('/') + 1);
  return address.includes('shorts') && last ? `https://${shortLinks}/${last}` : address;
}

/** The short link of a video, which `VideoUrlPipe` knows. */
export function shortVideoLink(address: string): string {
  const key = getKeyFromYoutubeUrl(address);
  return key && `https://${shortLinks}/${key}`;
}

export function videoPicture(address: string): string {
  const key = getKeyFromYoutubeUrl(address);
  return key && `https://${pictures}/vi/${key}/hqdefault.jpg`;
}
