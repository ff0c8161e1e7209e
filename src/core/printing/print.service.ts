import { ApplicationRef, inject, Injectable, signal } from '@angular/core';
import { defer, type Observable } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { Device } from '#platform/device/device';
import { layOutForPrint, type Orientation } from './print-layout';

/**
 * Prints the screen that is shown, whole, however long it is. Once a screen has asked for this
 * service, the browser's own print command gives the same pages.
 */
@Injectable({ providedIn: 'root' })
export class PrintService {
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);
  readonly #app = inject(ApplicationRef);
  readonly #printing = signal(false);
  /** What draws only the part in view, or folds things away, draws all of it while this holds. */
  readonly printing = this.#printing.asReadonly();
  #putBack?: () => void;

  constructor() {
    addEventListener('beforeprint', () => this.#begin());
    addEventListener('afterprint', () => this.#end());
  }

  /** One result: whether the page went to a printer, as far as that can be known. */
  print(orientation: Orientation = 'landscape'): Observable<boolean> {
    return defer(() => {
      this.#begin(orientation);
      return this.#platform.isInstalledApp ? this.#printOnDevice(orientation) : this.#printInBrowser();
    });
  }

  async #printOnDevice(orientation: Orientation): Promise<boolean> {
    try {
      return await this.#device.print({ orientation });
    } finally {
      this.#end();
    }
  }

  /** Some browsers go on at once and read the page later; all of them tell when they are done. */
  async #printInBrowser(): Promise<boolean> {
    window.print();
    return true;
  }

  #begin(orientation?: Orientation): void {
    if (this.#putBack) return;
    this.#printing.set(true);
    // The browser reads the page before Angular would draw again.
    this.#app.tick();
    this.#putBack = layOutForPrint(orientation);
  }

  #end(): void {
    this.#printing.set(false);
    this.#putBack?.();
    this.#putBack = undefined;
  }
}
