import type { LocalArea } from '#local/services';

export const reports: LocalArea = {
  register() {},
};
