import { inject, Injectable } from '@angular/core';
import { PlatformService } from '#core/environment/platform.service';
import { Device } from '#platform/device/device';

@Injectable({ providedIn: 'root' })
export class PhoneCallService {
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);

  /** The installed app dials by itself; a browser opens a "tel:" address. */
  async callTo(number: string, prefix = ''): Promise<void> {
    // Phones take a number without a country code for a domestic one.
    const namesCountry = /^\s*\+/.test(number) || /^\+(?!55$)/.test(prefix);
    const full = namesCountry && (await withCountryCode(number, prefix));
    try {
      if (this.#platform.isInstalledApp) return await this.#device.dial(full || prefix + number);
    } catch {
      // Try the "tel:" address instead.
    }
    this.#device.openInSystem(`tel:${full || number.normalize('NFD').replace(/[^\p{L}\p{N}]/gu, '')}`);
  }
}

async function withCountryCode(number: string, prefix: string): Promise<string> {
  const { dialledNumber } = await import('#core/masks/phone-number');
  return dialledNumber(number, prefix);
}
