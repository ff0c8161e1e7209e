import type { LocalArea } from '#local/services';

export const documents: LocalArea = {
  register() {},
};
