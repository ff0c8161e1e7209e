/** The address of a site as people type it; only the web's own schemes are kept. */
export function siteAddress(site: string, scheme: 'http' | 'https' = 'http'): string {
  return /^https?:\/\//i.test(site.trim()) ? site.trim() : `${scheme}://${site.trim()}`;
}
