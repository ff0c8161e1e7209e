import type { LocalArea } from '#local/services';

export const integrations: LocalArea = {
  register() {},
};
