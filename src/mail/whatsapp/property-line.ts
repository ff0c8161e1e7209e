/** The line for a property in a message without a template. */
export const propertyLine = ({ link }: { link?: string }): string => (link ? `\n\u{1F3E0} ${link}\n` : '');
