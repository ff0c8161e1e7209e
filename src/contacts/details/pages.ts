import type { ScreenEntry } from '#core/navigation/area';

export const contactDetails: ScreenEntry[] = [];
