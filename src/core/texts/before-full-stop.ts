/** A name that ends its sentence. Many firms end with "Ltda.", and two dots would follow each other. */
export const beforeFullStop = (name: string): string => name.replace(/\.$/, '');
