/** The sizes of modals on desktops; on tablets they fill the screen. */
export const SLIM = { style: 'modal-tablet-full-screen modal-desktop-slim-size' };
export const MEDIUM = { style: 'modal-tablet-full-screen modal-desktop-medium-size' };
export const LARGE = { style: 'modal-tablet-full-screen modal-desktop-large-size' };
/** A few fields or rows, which float on tablets, too. */
export const SMALL = { style: 'modal-desktop-slim-size' };

/** A click beside a form doesn't close it. */
export const SLIM_FORM = { ...SLIM, closeOnOutside: false };
export const MEDIUM_FORM = { ...MEDIUM, closeOnOutside: false };
export const LARGE_FORM = { ...LARGE, closeOnOutside: false };
