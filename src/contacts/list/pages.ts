import type { ScreenEntry } from '#core/navigation/area';

export const contactLists: ScreenEntry[] = [];
