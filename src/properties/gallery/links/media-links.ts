import { settings } from '#platform/settings';

const { shortLinks, player, pictures } = settings.videoService;
const HOST = player.replace(/^www\./, '');

/** A web address as people paste it, with or without its scheme; nothing for any other text. */
export function webLink(typed: string): URL | undefined {
  const text = typed.trim();
  const url = /\s/.test(text) ? null : URL.parse(/^[a-z]+:/i.test(text) ? text : `https://${text}`);
  return url && /^https?:$/.test(url.protocol) && url.hostname.includes('.') ? url : undefined;
}

/** The video that an address of the video service names; empty for any other address. */
function getKeyFromYoutubeUrl(typed: string): string {
  const url = webLink(typed);
  if (!url) return '';
  if (url.hostname === shortLinks) return /^\/([\w-]+)/.exec(url.pathname)?.[1] ?? '';
  if (!`.${url.hostname}`.endsWith(`.${HOST}`)) return '';
  return /(?:[?&]v=|v%3D|\/(?:vi?|embed|shorts|live)\/)([\w-]+)/.exec(url.pathname + url.search)?.[1] ?? '';
}

/** Players and portals understand the usual address and the short one; other forms become the short one. */
export function videoAddress(typed: string): string {
  const [url, key] = [webLink(typed), getKeyFromYoutubeUrl(typed)];
  if (!url || !key) return '';
  return url.hostname === shortLinks || url.searchParams.has('v') ? url.href : `https://${shortLinks}/${key}`;
}

export function videoPicture(address: string): string {
  const key = getKeyFromYoutubeUrl(address);
  return key && `https://${pictures}/vi/${key}/hqdefault.jpg`;
}
