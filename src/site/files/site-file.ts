import { settings } from '#platform/settings';

/** A picture, video or document of the agency's web site. */
export interface SiteFile {
  /** With its extension. It is the file's key. */
  name: string;
  type: string;
  date: string;
  url: string;
  metadata: { title: string };
}

/** The public URL of a stored file's path. */
export function siteFileAddress(path: string): string {
  return `${settings.filesUrl}/${path}`;
}
