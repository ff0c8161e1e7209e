/**
 * Class strings for modals, differing only in their desktop size.
 */
export const LARGE = 'modal-tablet-full-screen modal-desktop-large-size';
export const MEDIUM = 'modal-tablet-full-screen modal-desktop-medium-size';
export const SLIM = 'modal-tablet-full-screen modal-desktop-slim-size';
