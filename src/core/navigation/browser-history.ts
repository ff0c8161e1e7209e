import { Injectable } from '@angular/core';

interface Place<T> {
  view: T;
  /** The part of the browser's address after "#/". */
  address: string;
  /** The entry of an overlay that is closed. Going back skips it. */
  spare?: boolean;
}

export interface HistoryUser<T> {
  /** Closes the topmost overlay, unless it contains unsaved text. */
  closeTop: () => Promise<'none' | 'closed' | 'kept'>;
  /** Shows the view of a history entry. After a reload there is none, and the browser's address tells the page. */
  show: (view: T | undefined, back: boolean) => void;
  /** Whether the open page may be left. */
  mayLeave: () => boolean | Promise<boolean>;
}

/**
 * Keeps the browser's history in line with the open pages. Each entry has a number, which tells "back" from "forward".
 * An open overlay has an entry of its own, so that "back" closes it and the page stays.
 */
@Injectable({ providedIn: 'root' })
export class BrowserHistory<T = unknown> {
  readonly #places = new Map<number, Place<T>>();
  /** The query of the link that opened the app. The first navigation removes it from the address. */
  readonly #arrivedWith = new URLSearchParams(location.search);
  #user!: HistoryUser<T>;
  #at = 0;
  /** The entry of a page that the browser has left, while the user is asked about unsaved text. */
  #leaving: number | undefined;
  #returning = false;

  start(user: HistoryUser<T>): void {
    this.#user = user;
    this.#at = placeOf(history.state) ?? 0;
    addEventListener('popstate', (event) => void this.#arrive(placeOf(event.state)));
  }

  /** Returns a parameter of the link that opened the app, once. It survives the sign-in. */
  takeFromSearch(name: string): string {
    const value = this.#arrivedWith.get(name) ?? '';
    this.#arrivedWith.delete(name);
    return value;
  }

  /** Adds an entry for the view, or reuses the one of a closed overlay. */
  push(view: T, address: string): void {
    if (this.#places.get(this.#at)?.spare) return this.replace(view, address);
    this.#at++;
    this.#forgetAfter(this.#at - 1);
    this.#places.set(this.#at, { view, address });
    history.pushState({ place: this.#at }, '', `#/${address}`);
  }

  replace(view: T, address: string): void {
    this.#places.set(this.#at, { view, address });
    history.replaceState({ place: this.#at }, '', `#/${address}`);
  }

  /**
   * Changes the address of the open page. While the user is asked whether to leave it, the browser is already at
   * another page's entry.
   */
  rename(view: T, address: string): void {
    if (this.#leaving === undefined || this.#leaving === this.#at) this.replace(view, address);
    else this.#places.set(this.#leaving, { view, address });
  }

  /** Goes back to the nearest entry whose view fits. False if this window's history has none. */
  backTo(fits: (view: T) => boolean): boolean {
    for (let place = this.#at - 1; place >= 0; place--) {
      const found = this.#places.get(place);
      if (!found) return false;
      if (!fits(found.view)) continue;
      history.go(place - this.#at);
      return true;
    }
    return false;
  }

  /** Adds an entry for an overlay. Pass the returned number to `overlayClosed`. */
  overlayOpened(): number {
    const here = this.#places.get(this.#at);
    if (here?.spare) {
      here.spare = false;
    } else if (here) {
      this.#at++;
      this.#forgetAfter(this.#at - 1);
      this.#places.set(this.#at, { view: here.view, address: here.address });
      history.pushState({ place: this.#at }, '');
    }
    return this.#at;
  }

  overlayClosed(place: number): void {
    const left = this.#places.get(place);
    if (left && left.view === this.#places.get(place - 1)?.view) left.spare = true;
  }

  /** Makes earlier views unreachable, as after signing out. */
  forget(): void {
    this.#places.clear();
  }

  async #arrive(place: number | undefined): Promise<void> {
    if (this.#returning) {
      this.#returning = false;
      return;
    }
    const from = this.#at;
    const back = place !== undefined && place < from;
    const left = this.#places.get(from);
    if (place === undefined) {
      // The user typed an address or followed a link, and the browser has added an entry without a number.
      this.#at++;
      this.#forgetAfter(from);
      history.replaceState({ place: this.#at }, '');
    } else {
      this.#at = place;
    }
    const here = this.#places.get(this.#at);
    const same = !!here && here.view === left?.view;
    if (back && same && left?.spare) return history.back();
    const closes = back || place === undefined;
    if (!same) this.#leaving = from;
    const answer = await this.#ask(closes, same);
    if (this.#leaving === from) this.#leaving = undefined;
    if (answer === 'kept') this.#return(from, left);
    if (answer === 'left') this.#user.show(here?.view, back);
  }

  /** Closes overlays, and asks the page itself if another page follows. */
  async #ask(closes: boolean, same: boolean): Promise<'closed' | 'kept' | 'left'> {
    for (let top = closes ? await this.#user.closeTop() : 'none'; top !== 'none'; top = await this.#user.closeTop()) {
      if (top === 'kept' || same) return top;
    }
    if (same) return 'closed';
    return (await this.#user.mayLeave()) ? 'left' : 'kept';
  }

  /** Moves the browser back to the entry of the page that stays. */
  #return(place: number, left: Place<T> | undefined): void {
    // The question about unsaved text was an overlay, and its entry has replaced the one of the page that stays.
    if (place === this.#at && left) {
      this.#places.set(place, { ...left, spare: false });
      history.replaceState({ place }, '', `#/${left.address}`);
      return;
    }
    this.#returning = true;
    history.go(place - this.#at);
    this.#at = place;
  }

  #forgetAfter(place: number): void {
    for (const known of this.#places.keys()) if (known > place) this.#places.delete(known);
  }
}

function placeOf(state: unknown): number | undefined {
  return (state as { place?: number } | null)?.place;
}
