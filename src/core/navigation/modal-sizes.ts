/** The sizes of modals on desktops; on tablets they fill the screen. */
export const SLIM = { style: 'modal-tablet-full-screen modal-desktop-slim-size' };
export const MEDIUM = { style: 'modal-tablet-full-screen modal-desktop-medium-size' };
export const LARGE = { style: 'modal-tablet-full-screen modal-desktop-large-size' };

/** A click beside a form doesn't close it. */
export const SLIM_FORM = { ...SLIM, closeOnOutside: false };
export const LARGE_FORM = { ...LARGE, closeOnOutside: false };
