/** Whether English is the browser's first language. For pages outside the client. */
export const prefersEnglish = (acceptLanguage = ''): boolean => /^\s*en\b/i.test(acceptLanguage);
