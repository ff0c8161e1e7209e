import type { Page } from '@playwright/test';

/** Waits as long as people do between two presses. Faster ones count as a double click. */
export const pause = (page: Page): Promise<void> => page.waitForTimeout(500);
