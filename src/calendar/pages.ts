import type { Area } from '#core/navigation/area';
import { itemDetails } from './details/pages';
import { itemForms } from './form/pages';

export const calendar: Area = { screens: [...itemForms, ...itemDetails] };
