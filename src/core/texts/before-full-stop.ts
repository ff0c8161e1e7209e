/** A name at the end of a sentence. Many companies end in "Ltda.", which would give two dots. */
export const beforeFullStop = (name: string): string => name.replace(/\.$/, '');
