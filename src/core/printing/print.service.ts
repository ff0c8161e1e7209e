import { inject, Injectable } from '@angular/core';
import { defer, type Observable } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { Device } from '#platform/device/device';
import { layOutForPrint } from './print-layout';

/**
 * Prints the screen that is shown, whole, however long it is. Once a screen has asked for this
 * service, the browser's own print command gives the same pages.
 */
@Injectable({ providedIn: 'root' })
export class PrintService {
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);
  #putBack?: () => void;

  constructor() {
    addEventListener('beforeprint', () => (this.#putBack ??= layOutForPrint()));
    addEventListener('afterprint', () => this.#end());
  }

  /** One result: whether the page went to a printer, as far as that can be known. */
  print(): Observable<boolean> {
    return defer(() => {
      this.#putBack ??= layOutForPrint('landscape');
      return this.#platform.isInstalledApp ? this.#printOnDevice() : this.#printInBrowser();
    });
  }

  async #printOnDevice(): Promise<boolean> {
    try {
      return (await this.#device.print({ orientation: 'landscape' })) ?? false;
    } finally {
      this.#end();
    }
  }

  /** Some browsers go on at once and read the page later; all of them tell when they are done. */
  async #printInBrowser(): Promise<boolean> {
    window.print();
    return true;
  }

  #end(): void {
    this.#putBack?.();
    this.#putBack = undefined;
  }
}
