/*
 * Registers the chat screens and the background work of the chat. Each is a function with a
 * dynamic import, so its code is fetched when that function is called and not with this list.
 */
import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';

export const chat: Area = {
  screens: [
    {
      name: 'chats',
      address: 'chats/:userId?/:roomId?',
      load: () => import('./list/chats.page').then((m) => m.ChatsPage),
    },
    {
      name: 'ChatCameraPage',
      load: () => import('./compose/chat-camera.page').then((m) => m.ChatCameraPage),
    },
    {
      name: 'ChatMultimediaPage',
      load: () => import('./compose/chat-multimedia.page').then((m) => m.ChatMultimediaPage),
    },
  ],
  background: [(): Promise<Type<BackgroundWork>> => import('./chat-background.service').then((m) => m.ChatBackground)],
};
