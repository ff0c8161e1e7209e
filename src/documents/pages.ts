/*
 * Registers the list and the form of documents, each behind a dynamic import that runs when load
 * is called.
 */
import type { Area } from '#core/navigation/area';

export const documents: Area = {
  screens: [
    {
      name: 'documents',
      address: 'documents',
      load: () => import('./list/documents.page').then((m) => m.DocumentsPage),
    },
    {
      name: 'DocumentFormComponent',
      load: () => import('./form/document-form.component').then((m) => m.DocumentFormComponent),
    },
  ],
};
