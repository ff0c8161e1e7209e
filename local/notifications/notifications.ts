import type { LocalArea } from '#local/services';

export const notifications: LocalArea = {
  register() {},
};
