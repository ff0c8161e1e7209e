/**
 * A text that identifies this browser. It must stay the same during a session, so it leaves out the screen, fonts and
 * plug-ins.
 */
export async function fingerprint(): Promise<string> {
  const traits = [
    navigator.userAgent,
    navigator.language,
    navigator.languages?.join(),
    navigator.platform,
    navigator.hardwareConcurrency,
    (navigator as { deviceMemory?: number }).deviceMemory,
    navigator.vendor,
    screen.colorDepth,
    Intl.DateTimeFormat().resolvedOptions().timeZone,
    new Date(2020, 0, 1).getTimezoneOffset(),
    'indexedDB' in globalThis,
    'sessionStorage' in globalThis,
  ];
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(JSON.stringify(traits)));
  return [...new Uint8Array(hash)]
    .map((byte) => byte.toString(16).padStart(2, '0'))
    .join('')
    .slice(0, 32);
}
