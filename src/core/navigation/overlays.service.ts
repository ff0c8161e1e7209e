import { Dialog, type DialogConfig, type DialogRef } from '@angular/cdk/dialog';
import {
  createFlexibleConnectedPositionStrategy,
  createGlobalPositionStrategy,
  createRepositionScrollStrategy,
  type ConnectedPosition,
} from '@angular/cdk/overlay';
import { inject, Injectable, Injector, inputBinding, type Type } from '@angular/core';
import { getScreenType, ScreenType } from '#core/environment/screen-type';
import { BrowserHistory } from './browser-history';
import { declaredInputs } from './declared-inputs';
import { DialogContainerComponent } from './dialog-container.component';
import { Screen, type ScreenKind, type ScreenParams } from './screen';

export interface ModalOptions {
  /** CSS classes: a size for desktops, "modal-tablet-full-screen", "lateral-menu-right" and the screen's own. */
  style?: string;
  /** Whether a tap outside closes it; true by default. Forms set it to false. */
  closeOnOutside?: boolean;
  role?: 'dialog' | 'alertdialog';
}

export interface Box {
  top: number;
  left: number;
  width: number;
  height: number;
}

/** Without any place, the popover opens in the middle of the window. */
export interface PopoverOptions {
  /** The event of the tap. The popover opens next to the tapped element. */
  event?: Event;
  element?: Element;
  /** Opens the popover next to this part of the window instead. */
  box?: Box;
  /** Opens it only above that place, or at the window's upper edge. */
  above?: boolean;
  /** CSS classes; "popover-default" if the call names none. */
  style?: string;
  /**
   * For lists that open while the user types or points. Other popovers have a transparent backdrop that catches taps
   * outside.
   */
  withoutBackdrop?: boolean;
}

const POSITIONS: ConnectedPosition[] = [
  { originX: 'start', originY: 'bottom', overlayX: 'start', overlayY: 'top' },
  { originX: 'end', originY: 'bottom', overlayX: 'end', overlayY: 'top' },
  { originX: 'start', originY: 'top', overlayX: 'start', overlayY: 'bottom' },
  { originX: 'end', originY: 'top', overlayX: 'end', overlayY: 'bottom' },
];
const EDGE = 8;
/** Panels at the right edge. They slide out when they close. */
const SIDE_PANEL = /\b(lateral-menu-right|notification-side-menu)\b/;
/** Two calls within these milliseconds come from a double click. */
const TWICE = 500;

interface OpenOverlay {
  ref: DialogRef;
  screen: Screen;
  component: Type<unknown>;
  since: number;
  /** Passes the result to the opener. */
  end: (result?: unknown) => void;
}

/** Opens modals and popovers. They keep the focus inside, close on Escape and return the focus. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  readonly #dialog = inject(Dialog);
  readonly #injector = inject(Injector);
  readonly #history = inject(BrowserHistory);
  #open: OpenOverlay[] = [];

  openModal(component: Type<unknown>, name: string, params: ScreenParams, options: ModalOptions): Promise<unknown> {
    // Two questions in a row may be different ones.
    if (options.role !== 'alertdialog' && this.#hasJustOpened(component)) return Promise.resolve(undefined);
    return this.#show('modal', component, name, params, options.closeOnOutside ?? true, {
      role: options.role ?? 'dialog',
      panelClass: ['modal', ...classes(options.style)],
      backdropClass: 'backdrop',
      positionStrategy: createGlobalPositionStrategy(this.#injector).centerHorizontally().centerVertically(),
      // On phones, focusing a field would open the keyboard before the user has seen the form.
      autoFocus: getScreenType() === ScreenType.phone ? 'dialog' : 'first-tabbable',
    });
  }

  openPopover(component: Type<unknown>, name: string, params: ScreenParams, options: PopoverOptions): Promise<unknown> {
    if (this.#hasJustOpened(component)) return Promise.resolve(undefined);
    const { box, element } = options;
    const origin = box ? { x: box.left, y: box.top, width: box.width, height: box.height } : element;
    const position = origin
      ? createFlexibleConnectedPositionStrategy(this.#injector, origin)
          .withPositions(options.above ? [POSITIONS[2]!] : POSITIONS)
          .withViewportMargin(EDGE)
          .withPush(true)
          .withGrowAfterOpen(true)
      : createGlobalPositionStrategy(this.#injector).centerHorizontally().centerVertically();
    const closed = this.#show('popover', component, name, params, true, {
      panelClass: ['popover', ...classes(options.style ?? 'popover-default')],
      ariaLabel: element ? captionOf(element) : null,
      hasBackdrop: !options.withoutBackdrop,
      backdropClass: 'backdrop-clear',
      positionStrategy: position,
      // Content that is higher than the window scrolls.
      maxHeight: `calc(100dvh - ${2 * EDGE}px)`,
      scrollStrategy: createRepositionScrollStrategy(this.#injector),
      autoFocus: 'first-tabbable',
    });
    this.#followSize(this.#open.at(-1)!.ref);
    return closed;
  }

  /** Closes the topmost overlay like the back button does. */
  async closeTop(): Promise<'none' | 'closed' | 'kept'> {
    const top = this.#open.at(-1);
    if (!top) return 'none';
    return (await this.#dismiss(top)) ? 'closed' : 'kept';
  }

  closeAll(): void {
    for (const { ref } of [...this.#open].reverse()) ref.close();
  }

  /** Both calls of a double click may have waited for the same code. */
  #hasJustOpened(component: Type<unknown>): boolean {
    const top = this.#open.at(-1);
    return top?.component === component && performance.now() - top.since < TWICE;
  }

  #show(
    kind: ScreenKind,
    component: Type<unknown>,
    name: string,
    params: ScreenParams,
    closeOnOutside: boolean,
    config: DialogConfig<unknown, DialogRef>,
  ): Promise<unknown> {
    const screen: Screen = new Screen(kind, name, params, (result) =>
      result === undefined ? void this.#dismiss(open) : this.#close(open, result),
    );
    const ref: DialogRef = this.#dialog.open(component, {
      ...config,
      container: DialogContainerComponent,
      disableClose: true,
      closeOnNavigation: false,
      providers: [{ provide: Screen, useValue: screen }],
      bindings: declaredInputs(component, params).map((input) => inputBinding(input, () => screen.params()[input])),
    });
    const open: OpenOverlay = { ref, screen, component, since: performance.now(), end: () => undefined };
    this.#open.push(open);
    const place = this.#history.overlayOpened();
    nameByHeading(ref);
    ref.backdropClick.subscribe(() => void (closeOnOutside && this.#dismiss(open)));
    ref.keydownEvents.subscribe((event) => {
      if (event.key !== 'Escape' || event.defaultPrevented) return;
      event.preventDefault();
      void this.#dismiss(open);
    });
    return new Promise((resolve) => {
      open.end = (result) => {
        if (!this.#open.includes(open)) return;
        this.#open = this.#open.filter((other) => other !== open);
        this.#history.overlayClosed(place);
        resolve(result);
      };
      ref.closed.subscribe(open.end);
    });
  }

  /** Closes without a result, unless the screen contains unsaved text. */
  async #dismiss(open: OpenOverlay): Promise<boolean> {
    if (!((await open.screen.mayClose?.()) ?? true)) return false;
    this.#close(open);
    return true;
  }

  #close(open: OpenOverlay, result?: unknown): void {
    if (!this.#open.includes(open)) return;
    const { ref, end } = open;
    const { overlayElement: panel } = ref.overlayRef;
    if (!SIDE_PANEL.test(panel.className)) return ref.close(result);
    // The opener goes on while the panel slides out.
    end(result);
    ref.overlayRef.detachBackdrop();
    panel.classList.add('leaving');
    void Promise.allSettled(panel.getAnimations().map(({ finished }) => finished)).then(() => ref.close());
  }

  /** Keeps content that grows after opening, such as a loading list, inside the window. */
  #followSize(ref: DialogRef): void {
    const sizes = new ResizeObserver(() => ref.updatePosition());
    sizes.observe(ref.overlayRef.overlayElement);
    ref.closed.subscribe(() => sizes.disconnect());
  }
}

function classes(style: string | undefined): string[] {
  return style?.split(/\s+/).filter(Boolean) ?? [];
}

/** Screen readers announce a popover without a heading by the button or field that opened it. */
function captionOf(opener: Element): string | null {
  const named = opener.closest('button') ?? opener.querySelector('label, [aria-label]');
  const words = named?.cloneNode(true) as Element | undefined;
  for (const hidden of words?.querySelectorAll('[aria-hidden=true]') ?? []) hidden.remove();
  return named?.getAttribute('aria-label') || words?.textContent.replace(/\s+/g, ' ').trim() || null;
}

/** Screen readers announce a dialog by its heading. The heading may appear or change after the record has loaded. */
function nameByHeading({ overlayRef: { overlayElement: element }, closed }: DialogRef): void {
  let heading: Element | null = null;
  const name = (): void => {
    if (heading?.isConnected) return;
    heading = element.querySelector('h1, h2');
    if (!heading) return;
    heading.id ||= `heading-${Math.random().toString(36).slice(2)}`;
    element.querySelector('[role=dialog], [role=alertdialog]')?.setAttribute('aria-labelledby', heading.id);
  };
  const changes = new MutationObserver(name);
  changes.observe(element, { childList: true, subtree: true });
  closed.subscribe(() => changes.disconnect());
  requestAnimationFrame(name);
}
