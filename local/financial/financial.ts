import type { LocalArea } from '#local/services';

export const financial: LocalArea = {
  register() {},
};
