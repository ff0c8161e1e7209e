/*
 * Lists the contact forms by name, each with a function that imports its module on demand, so a
 * form's code isn't loaded until its entry is used. Callers pass the names as plain strings, so a
 * renamed entry has to be changed there too.
 */
import type { ScreenEntry } from '#core/navigation/area';

/** The forms of contacts. Other areas open them by these names, as modals. */
export const contactForms: ScreenEntry[] = [
  {
    name: 'PersonAddModalComponent',
    load: () => import('./modals/person-add-modal.component').then((m) => m.PersonAddModalComponent),
  },
  {
    name: 'PersonEditModalComponent',
    // `openContactForm` picks among the three edit forms by the contact's type; a type other than
    // "organization" or "lead" ends up here.
    load: () => import('./modals/person-edit-modal.component').then((m) => m.PersonEditModalComponent),
  },
  {
    name: 'OrganizationAddModalComponent',
    load: () => import('./modals/organization-add-modal.component').then((m) => m.OrganizationAddModalComponent),
  },
  {
    name: 'OrganizationEditModalComponent',
    load: () => import('./modals/organization-edit-modal.component').then((m) => m.OrganizationEditModalComponent),
  },
  {
    name: 'LeadAddModalComponent',
    load: () => import('./modals/lead-add-modal.component').then((m) => m.LeadAddModalComponent),
  },
  {
    name: 'LeadEditModalComponent',
    load: () => import('./modals/lead-edit-modal.component').then((m) => m.LeadEditModalComponent),
  },
  {
    name: 'CreateContactPopoverComponent',
    // `ContactCreation` opens this one with `openPopover`, next to the element that asked for it.
    load: () => import('./modals/create-contact-popover.component').then((m) => m.CreateContactPopoverComponent),
  },
  {
    name: 'SearchModalComponent',
    load: () => import('./links/search-modal.component').then((m) => m.SearchModalComponent),
  },
];
