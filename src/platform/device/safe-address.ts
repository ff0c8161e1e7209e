/** What links and pictures may use: web addresses, calls and messages, pictures in memory and files of the device. */
const SCHEMES =
  /^(https?|ftp|mailto|tel|sms|callto|skype|whatsapp|blob|file|content|capacitor|ionic|ph|assets-library|[a-z]*photolibrary):$/;

/** Whether an address can't run code, as "javascript:" does. An address without a scheme belongs to the app. */
export function isSafeAddress(address: string): boolean {
  // Parse as the browser does, which ignores spaces and line breaks inside a scheme.
  const url = URL.parse(address, 'https://localhost/');
  return (
    !!url && (SCHEMES.test(url.protocol) || (url.protocol === 'data:' && /^(image|video|audio)\//i.test(url.pathname)))
  );
}
