import type { Page } from '@playwright/test';

/**
 * The addresses that the open page hands to other programs from now on (tel:, mailto:, sms:). They go no further: the
 * browser would ask which program to take, and no tap would reach the page any more.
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
