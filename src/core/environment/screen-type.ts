import { type Signal, signal } from '@angular/core';

/** Window size: phone and tablet show one pane, desktop shows panes side by side. */
export const ScreenType = { phone: 0, tablet: 1, desktop: 2 } as const;
export type ScreenType = (typeof ScreenType)[keyof typeof ScreenType];

/** The style sheets use the same widths. */
const TABLET_WIDTH = 720;
const DESKTOP_WIDTH = 1024;

export function getScreenType(): ScreenType {
  if (window.innerWidth >= DESKTOP_WIDTH) return ScreenType.desktop;
  return window.innerWidth >= TABLET_WIDTH ? ScreenType.tablet : ScreenType.phone;
}

const current = signal(getScreenType());
globalThis.addEventListener?.('resize', () => current.set(getScreenType()));

/** The current size; templates are updated when it changes. */
export const screenType: Signal<ScreenType> = current.asReadonly();
