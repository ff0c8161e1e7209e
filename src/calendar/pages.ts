/*
 * Joins the calendar's page, form and detail screens into one area, in that order.
 */
import type { Area } from '#core/navigation/area';
import { itemDetails } from './details/pages';
import { itemForms } from './form/pages';
import { calendarPages } from './page/pages';

export const calendar: Area = { screens: [...calendarPages, ...itemForms, ...itemDetails] };
