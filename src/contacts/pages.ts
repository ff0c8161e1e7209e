import type { Area } from '#core/navigation/area';

export const contacts: Area = {};
