import type { LocalArea } from '#local/services';

export const invoices: LocalArea = {
  register() {},
};
