export const LARGE = 'modal-tablet-full-screen modal-desktop-large-size';
export const MEDIUM = 'modal-tablet-full-screen modal-desktop-medium-size';
