import type { Area } from '#core/navigation/area';

export const notifications: Area = {};
