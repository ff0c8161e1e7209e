import type { LocalArea } from '#local/services';

export const networks: LocalArea = {
  register() {},
};
