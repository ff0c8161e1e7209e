/** Whether a browser's "accept-language" names English first. Pages that stand outside the client go by it. */
export const prefersEnglish = (acceptLanguage = ''): boolean => /^\s*en\b/i.test(acceptLanguage);
