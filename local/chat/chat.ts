import type { LocalArea } from '#local/services';

export const chat: LocalArea = {
  register() {},
};
