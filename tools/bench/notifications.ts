/*
 * Measures how much code and time it takes from a click in the menu at home to the first
 * notification.
 */
import type { Page } from '@playwright/test';
import type { Bench } from './kit/bench.ts';
import { clickUntil } from './kit/measures.ts';
import { A_MOMENT, size, time } from './kit/rows.ts';

const open = (page: Page): Promise<number> => clickUntil(page, '#menu-notifications', 'notification-item');

export const bench: Bench = {
  rows: [size('code that the notifications add', open), time('the notifications show', open, { limit: A_MOMENT })],
};
