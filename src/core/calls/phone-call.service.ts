import { inject, Injectable } from '@angular/core';
import { PlatformService } from '#core/environment/platform.service';
import { Device } from '#platform/device/device';

@Injectable({ providedIn: 'root' })
export class PhoneCallService {
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);

  /** Calls a number: by the phone itself where the app is installed, else by whatever the system has for calls. */
  async callTo(number: string, prefix = ''): Promise<void> {
    // The system takes a number without its country for one of its own.
    const abroad = /^\+(?!55$)/.test(prefix) && (await wholeNumber(number, prefix));
    try {
      if (this.#platform.isInstalledApp) return await this.#device.dial(abroad || prefix + number);
    } catch {
      // The system may still know a way.
    }
    this.#device.openInSystem(`tel:${abroad || number.normalize('NFD').replace(/[^\p{L}\p{N}]/gu, '')}`);
  }
}

/** The number as it is called from anywhere. */
async function wholeNumber(number: string, prefix: string): Promise<string> {
  const { dialledNumber } = await import('#core/masks/phone-number');
  return dialledNumber(number, prefix);
}
