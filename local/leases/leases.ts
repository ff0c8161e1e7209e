import type { LocalArea } from '#local/services';

export const leases: LocalArea = {
  register() {},
};
