/** What a link or a picture may lead to: the web, calls and messages, pictures in memory and files of the device. */
const SCHEMES =
  /^(https?|ftp|mailto|tel|sms|callto|skype|whatsapp|blob|file|content|capacitor|ionic|ph|assets-library|[a-z]*photolibrary):$/;

/** Whether an address can't act by itself, as "javascript:" does. An address without a scheme is one of our own. */
export function isSafeAddress(address: string): boolean {
  // The browser's own reading: it passes over blanks and line breaks inside a scheme.
  const url = URL.parse(address, 'https://localhost/');
  return (
    !!url && (SCHEMES.test(url.protocol) || (url.protocol === 'data:' && /^(image|video|audio)\//i.test(url.pathname)))
  );
}
