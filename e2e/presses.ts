import type { Page } from '@playwright/test';

/** Moves the caret to the end of its line. On Macs, the key End only scrolls. */
export const LINE_END = process.platform === 'darwin' ? 'Meta+ArrowRight' : 'End';

/** Waits as long as people do between two presses. Faster ones count as a double click. */
export const pause = (page: Page): Promise<void> => page.waitForTimeout(500);
