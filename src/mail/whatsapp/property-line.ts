/** How a message without a template names a property. */
export const propertyLine = ({ link }: { link?: string }): string => (link ? `\n\u{1F3E0} ${link}\n` : '');
