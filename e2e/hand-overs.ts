import type { Page } from '@playwright/test';

/**
 * Collects the addresses that the page opens in other programs (tel:, mailto:, sms:), without opening them. Otherwise
 * the browser would show a dialog that blocks the page.
 */
export async function catchHandOvers(page: Page): Promise<string[]> {
  const addresses: string[] = [];
  await page.exposeFunction('handedOver', (address: string) => addresses.push(address));
  await page.evaluate(() =>
    navigation.addEventListener('navigate', (event) => {
      if (!/^(tel|mailto|sms):/.test(event.destination.url)) return;
      event.preventDefault();
      (window as unknown as { handedOver: (address: string) => void }).handedOver(event.destination.url);
    }),
  );
  return addresses;
}
