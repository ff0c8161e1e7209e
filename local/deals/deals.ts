import type { LocalArea } from '#local/services';

export const deals: LocalArea = {
  register() {},
};
