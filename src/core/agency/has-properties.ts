/** Whether agencies of this kind work with homes. A firm of services, of the type "saas", has neither properties nor rentals. */
export const hasProperties = (accountType: string | null | undefined): boolean => accountType !== 'saas';
