/**
 * Parameters for modals that differ only in their size class for desktops.
 */
export const SLIM_MODAL = { style: 'modal-tablet-full-screen modal-desktop-slim-size' };
export const MEDIUM_MODAL = { style: 'modal-tablet-full-screen modal-desktop-medium-size' };
export const LARGE_MODAL = { style: 'modal-tablet-full-screen modal-desktop-large-size' };
