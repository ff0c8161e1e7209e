/*
 * Describes an area as plain data: its screens with their addresses, a block and one piece of
 * background work. Each entry wraps a dynamic import in a function, so a page's code is loaded
 * when that function is called, not when this list is read.
 */
import type { Type } from '@angular/core';
import type { Area, BackgroundWork } from '#core/navigation/area';

/** The screens of sign-in and sign-up, the shortcuts of the home page, and the review prompt. */
export const app: Area = {
  screens: [
    {
      name: 'login',
      public: true,
      address: 'login',
      load: () => import('./sign-in/login.page').then((m) => m.LoginPage),
    },
    {
      name: 'introduction-page',
      public: true,
      address: 'welcome',
      // The address differs from the name here: code that navigates by name uses
      // `introduction-page`.
      load: () => import('./introduction/introduction.page').then((m) => m.IntroductionPage),
    },
    {
      name: 'signup',
      public: true,
      address: 'signup',
      load: () => import('./sign-up/sign-up.page').then((m) => m.SignUpPage),
    },
    {
      name: 'initial-config',
      public: true,
      address: 'initial-config/:configType?/:token?',
      // Both parts after the screen's own word are optional, and their names match the optional
      // parameters declared for this screen.
      load: () => import('./sign-up/initial-config.page').then((m) => m.InitialConfigPage),
    },
    {
      name: 'forgot-password',
      public: true,
      address: 'forgot-password',
      load: () => import('./recovery/forgot-password.page').then((m) => m.ForgotPasswordPage),
    },
  ],
  blocks: [
    {
      name: 'menu-shortcuts',
      load: () => import('./shortcuts/menu-shortcuts.component').then((m) => m.MenuShortcutsComponent),
    },
  ],
  background: [
    (): Promise<Type<BackgroundWork>> => import('./review/review-prompt.service').then((m) => m.ReviewPrompt),
  ],
};
