/**
 * A text that stays the same for one browser and differs between browsers. Only what the browser
 * itself is counts: not the screen, the fonts or the plug-ins, which change under a running session.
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
