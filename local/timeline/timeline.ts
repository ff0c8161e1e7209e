import type { LocalArea } from '#local/services';

export const timeline: LocalArea = {
  register() {},
};
