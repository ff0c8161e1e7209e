import { settings } from '#platform/settings';

/** A picture, video or document of the agency's web site. */
export interface SiteFile {
  /** With its ending; the file's key. */
  name: string;
  type: string;
  date: string;
  url: string;
  metadata: { title: string };
}

/** The public address of a file that was stored under the path. */
export function siteFileAddress(path: string): string {
  return `${settings.filesUrl}/${path}`;
}
