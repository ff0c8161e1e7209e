import type { LocalArea } from '#local/services';

export const site: LocalArea = {
  register() {},
};
