/** Adds the scheme to a typed address unless it already has http or https. */
export function siteAddress(site: string, scheme: 'http' | 'https' = 'http'): string {
  return /^https?:\/\//i.test(site.trim()) ? site.trim() : `${scheme}://${site.trim()}`;
}
