export interface PageCursor {
  cursor: string;
  /** How many pages have been read so far. */
  cursor_current_page: number;
}

/**
 * The services need the number of pages read so far. `PagedList` keeps only a text as its cursor, so the text holds
 * both.
 */
export function readPageCursor(text: string): PageCursor {
  const [, pages = '0', cursor = ''] = /^(\d+) (.*)$/.exec(text) ?? [];
  return { cursor, cursor_current_page: Number(pages) };
}

export function nextPageCursor({ cursor_current_page }: PageCursor, next: string | undefined): string {
  return next ? `${cursor_current_page + 1} ${next}` : '';
}
