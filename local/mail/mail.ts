import type { LocalArea } from '#local/services';

export const mail: LocalArea = {
  register() {},
};
