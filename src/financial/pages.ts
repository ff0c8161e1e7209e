import type { Area } from '#core/navigation/area';
import { categorySettings } from './categories/pages';
import { financialPickers } from './pickers/pages';

export const financial: Area = { screens: [...financialPickers, ...categorySettings] };
