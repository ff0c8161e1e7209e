import type { LocalArea } from '#local/services';

export const properties: LocalArea = {
  register() {},
};
