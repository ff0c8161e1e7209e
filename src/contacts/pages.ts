import type { Area } from '#core/navigation/area';
import { contactDetails } from './details/pages';
import { contactForms } from './form/pages';
import { contactLists } from './list/pages';

export const contacts: Area = {
  screens: [...contactLists, ...contactDetails, ...contactForms],
};
