import type { LocalArea } from '#local/services';

export const contracts: LocalArea = {
  register() {},
};
