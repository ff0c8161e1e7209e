import { DOCUMENT, effect, inject, Injectable, Injector } from '@angular/core';
import type { BackgroundWork } from '#core/navigation/area';
import { MenuCounters } from './menu-counters.service';

const DOT = '<circle cx="24" cy="8" r="7" fill="#e5484d" stroke="#fff" stroke-width="2"/>';

/** Adds a dot to the browser tab's icon while there are unread notifications or e-mails. */
@Injectable({ providedIn: 'root' })
export class TabIcon implements BackgroundWork {
  readonly #counters = inject(MenuCounters);
  readonly #injector = inject(Injector);
  readonly #icon = inject(DOCUMENT).querySelector<HTMLLinkElement>('link[rel="icon"]');
  readonly #plain = this.#icon?.href ?? '';
  #someWait = false;
  #marked?: string;

  start(): () => void {
    const following = effect(
      () => void this.#show(this.#counters.count('notifications') + this.#counters.count('emails') > 0),
      { injector: this.#injector },
    );
    return () => {
      following.destroy();
      void this.#show(false);
    };
  }

  async #show(marked: boolean): Promise<void> {
    this.#someWait = marked;
    if (marked) this.#marked ??= await this.#draw();
    // The counts may have changed in the meantime.
    if (this.#icon) this.#icon.href = (this.#someWait && this.#marked) || this.#plain;
  }

  /** Draws the icon with a dot in its corner. */
  async #draw(): Promise<string> {
    const drawing = await fetch(this.#plain)
      .then((reply) => reply.text())
      .catch(() => '');
    return drawing && `data:image/svg+xml,${encodeURIComponent(drawing.replace('</svg>', `${DOT}</svg>`))}`;
  }
}
