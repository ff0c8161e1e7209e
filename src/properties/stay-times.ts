/**
 * Whether a period is a stay by its times of day ("14:00"): others can leave before guests arrive, and arrive after they
 * have left.
 */
export const isStay = (arrival: string, departure: string): boolean =>
  arrival >= '12:00' && departure > '00:00' && departure <= '14:00';
