import type { LocalArea } from '#local/services';

export const contacts: LocalArea = {
  register() {},
};
