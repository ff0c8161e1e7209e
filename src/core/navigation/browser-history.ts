import { Injectable } from '@angular/core';

interface Place<T> {
  view: T;
  /** As the browser shows it, behind the "#/". */
  address: string;
  /** Made for an overlay that has closed by itself; going back skips it. */
  spare?: boolean;
}

export interface HistoryUser<T> {
  /** Closes what stands above the page, unless it holds text that would be lost. */
  closeTop: () => Promise<'none' | 'closed' | 'kept'>;
  /** Shows what stood at this place; without a view the address alone is known. */
  show: (view: T | undefined, back: boolean) => void;
  /** Whether the open page lets go. */
  mayLeave: () => boolean | Promise<boolean>;
}

/**
 * Keeps the browser's history in step with what is shown. Every place knows its number, so the
 * back button can tell back from forward; an open overlay has a place of its own, so that going
 * back closes it and leaves the page where it is.
 */
@Injectable({ providedIn: 'root' })
export class BrowserHistory<T = unknown> {
  readonly #places = new Map<number, Place<T>>();
  /** What the link to the app had before its "#"; the first page's address no longer has it. */
  readonly #arrivedWith = new URLSearchParams(location.search);
  #user!: HistoryUser<T>;
  #at = 0;
  /** The place of a page that hasn't agreed to go yet, though the browser has left it. */
  #leaving: number | undefined;
  #returning = false;

  start(user: HistoryUser<T>): void {
    this.#user = user;
    this.#at = placeOf(history.state) ?? 0;
    addEventListener('popstate', (event) => void this.#arrive(placeOf(event.state)));
  }

  /** A parameter of the link that has opened the app. It serves once, also after a sign-in on the way. */
  takeFromSearch(name: string): string {
    const value = this.#arrivedWith.get(name) ?? '';
    this.#arrivedWith.delete(name);
    return value;
  }

  /** A new place for the view; one that an overlay left behind is used up first. */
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

  /** The open page has another address. While it is being left, the browser stands at another page's place already. */
  rename(view: T, address: string): void {
    if (this.#leaving === undefined || this.#leaving === this.#at) this.replace(view, address);
    else this.#places.set(this.#leaving, { view, address });
  }

  /** Goes back to the nearest place that fits; false when there is none in this window's history. */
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

  /** A place for what has opened above the page. Gives its number, for when it closes. */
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

  /** Nothing that was shown may be shown again, as after a sign-out. */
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
      // Somebody typed an address or followed a link: a new place of the browser's own making.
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

  /** Closes what stands above the page, and asks the page itself where another one is to follow. */
  async #ask(closes: boolean, same: boolean): Promise<'closed' | 'kept' | 'left'> {
    for (let top = closes ? await this.#user.closeTop() : 'none'; top !== 'none'; top = await this.#user.closeTop()) {
      if (top === 'kept' || same) return top;
    }
    if (same) return 'closed';
    return (await this.#user.mayLeave()) ? 'left' : 'kept';
  }

  /** The page stays: the browser goes back to where it was. */
  #return(place: number, left: Place<T> | undefined): void {
    // Whoever was asked before leaving was asked above the page, and the question has taken the place that was left.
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
