/*
 * Joins the screen lists of the financial folders into one area.
 */
import type { Area } from '#core/navigation/area';
import { accountScreens } from './accounts/pages';
import { cashBookScreens } from './cash-book/pages';
import { categorySettings } from './categories/pages';
import { conciliationScreens } from './conciliation/pages';
import { transactionForms } from './form/pages';
import { landlordScreens } from './landlords/pages';
import { financialPickers } from './pickers/pages';

/**
 * A screen belongs to this area only through one of these lists, so a new folder with screens
 * needs its own line here.
 */
export const financial: Area = {
  screens: [
    ...cashBookScreens,
    ...transactionForms,
    ...accountScreens,
    ...conciliationScreens,
    ...landlordScreens,
    ...financialPickers,
    ...categorySettings,
  ],
};
