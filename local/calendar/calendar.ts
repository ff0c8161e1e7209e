import type { LocalArea } from '#local/services';

export const calendar: LocalArea = {
  register() {},
};
