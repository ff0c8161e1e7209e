import type { LocalArea } from '#local/services';
import { settings } from '#local/settings/settings';
import { users } from '#local/users/users';

/** Every area's resources. Demo records are written in this order, so an area stands after those it builds on. */
export const areas: readonly LocalArea[] = [settings, users];
