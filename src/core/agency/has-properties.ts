/** Agencies of the type "saas" sell services and have neither properties nor leases. */
export const hasProperties = (accountType: string | null | undefined): boolean => accountType !== 'saas';
