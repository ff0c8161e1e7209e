/**
 * Names the texts for a field id or position that is already taken, typed as literals.
 */
export const fieldRefusals = {
  fieldIdTaken: 'Field id already exists',
  fieldPositionTaken: 'Field position already exists',
} as const;
