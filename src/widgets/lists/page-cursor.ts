export interface PageCursor {
  cursor: string;
  /** Pages received so far. */
  cursor_current_page: number;
}

/** The service wants to know how many pages came before; a `PagedList` has a single text for where it goes on. */
export function readPageCursor(text: string): PageCursor {
  const [, pages = '0', cursor = ''] = /^(\d+) (.*)$/.exec(text) ?? [];
  return { cursor, cursor_current_page: Number(pages) };
}

export function nextPageCursor({ cursor_current_page }: PageCursor, next: string | undefined): string {
  return next ? `${cursor_current_page + 1} ${next}` : '';
}
