/** A window that the site shows its visitors for some time. A template becomes one once it has dates. */
export interface SitePopup {
  db_key: string;
  title: string;
  /** The first and the last instant, as ISO texts. */
  start_date: string;
  end_date: string;
  /** Markup from the text editor. */
  content: string;
  /** The one that the site shows. */
  active: boolean;
  [more: string]: unknown;
}
