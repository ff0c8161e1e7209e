/** A picture's address in the size of a list's row. */
export const smallPicture = (address: string | null | undefined): string => (address ? `${address}=s40` : '');
