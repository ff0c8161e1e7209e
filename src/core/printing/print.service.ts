import { ApplicationRef, inject, Injectable, signal } from '@angular/core';
import { defer, type Observable } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { Device } from '#platform/device/device';
import { layOutForPrint, type Orientation } from './print-layout';

/**
 * Prints the whole screen, including what is scrolled out of view. Once this service is created, the browser's own
 * print command does the same.
 */
@Injectable({ providedIn: 'root' })
export class PrintService {
  readonly #platform = inject(PlatformService);
  readonly #device = inject(Device);
  readonly #app = inject(ApplicationRef);
  readonly #printing = signal(false);
  /** While true, components that show only a part of their content must show all of it. */
  readonly printing = this.#printing.asReadonly();
  #putBack?: () => void;

  constructor() {
    addEventListener('beforeprint', () => this.#begin());
    addEventListener('afterprint', () => this.#end());
  }

  /** Emits once: whether the page was printed, as far as the browser tells. */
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

  /** Some browsers return at once and read the page later. All of them send "afterprint" when they are done. */
  async #printInBrowser(): Promise<boolean> {
    window.print();
    return true;
  }

  #begin(orientation?: Orientation): void {
    if (this.#putBack) return;
    this.#printing.set(true);
    // Render now, because the browser reads the page before the next change detection.
    this.#app.tick();
    this.#putBack = layOutForPrint(orientation);
  }

  #end(): void {
    this.#printing.set(false);
    this.#putBack?.();
    this.#putBack = undefined;
  }
}
