/*
 * Gathers the screens, blocks and background work of the integrations into one area for the
 * navigation.
 */
import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';
import { advertScreens } from './adverts/pages';
import { integrationForms } from './form/pages';
import { integrationsPage } from './page/pages';

export const integrations: Area = {
  screens: [...integrationsPage, ...integrationForms, ...advertScreens],
  blocks: [
    {
      name: 'chat-conversations',
      // Imported on demand, so the component's code is loaded when the block is first needed. The
      // background work below does the same.
      load: () => import('./conversations/chat-conversations.component').then((m) => m.ChatConversationsComponent),
    },
  ],
  background: [
    (): Promise<Type<BackgroundWork>> => import('./agency-integrations.service').then((m) => m.AgencyIntegrations),
  ],
};
