import { inject, Injectable } from '@angular/core';
import { PlatformService } from '#core/environment/platform.service';
import { Device } from '#platform/device/device';

@Injectable({ providedIn: 'root' })
export class PhoneCallService {
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);

  /** Calls a number: by the phone itself where the app is installed, else by whatever the system has for calls. */
  async callTo(number: string, prefix = ''): Promise<void> {
    try {
      if (this.#platform.isInstalledApp) return await this.#device.dial(prefix + number);
    } catch {
      // The system may still know a way.
    }
    this.#device.openInSystem(`tel:${number.normalize('NFD').replace(/[^\p{L}\p{N}]/gu, '')}`);
  }
}
