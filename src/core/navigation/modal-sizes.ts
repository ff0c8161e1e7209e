/** Sizes of modals on desktops. On tablets these fill the screen. */
export const SLIM = { style: 'modal-tablet-full-screen modal-desktop-slim-size' };
export const MEDIUM = { style: 'modal-tablet-full-screen modal-desktop-medium-size' };
export const LARGE = { style: 'modal-tablet-full-screen modal-desktop-large-size' };
/** Fills the screen on desktops, too. */
export const FULL_SCREEN = { style: 'modal-full-screen' };
/** For a few fields or rows. It doesn't fill the screen on tablets either. */
export const SMALL = { style: 'modal-desktop-slim-size' };

/** For forms: a click outside doesn't close them. */
export const SLIM_FORM = { ...SLIM, closeOnOutside: false };
export const MEDIUM_FORM = { ...MEDIUM, closeOnOutside: false };
export const LARGE_FORM = { ...LARGE, closeOnOutside: false };
