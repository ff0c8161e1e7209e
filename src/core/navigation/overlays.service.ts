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
import { Screen, type ScreenKind, type ScreenParams } from './screen';

export interface ModalOptions {
  /** Style names: a size for desktops, "modal-tablet-full-screen", "lateral-menu-right" and a screen's own. */
  style?: string;
  /** Whether a tap outside closes it; true unless said otherwise. Record forms say false. */
  closeOnOutside?: boolean;
  role?: 'dialog' | 'alertdialog';
}

export interface Box {
  top: number;
  left: number;
  width: number;
  height: number;
}

export interface PopoverOptions {
  /** The tap that opens it: it stands at the tapped control. */
  event?: Event;
  element?: Element;
  /** Or it stands at a box of the window. */
  box?: Box;
  style?: string;
  /** For lists that follow the pointer; everything else darkens nothing but takes the taps outside. */
  withoutBackdrop?: boolean;
}

const POSITIONS: ConnectedPosition[] = [
  { originX: 'start', originY: 'bottom', overlayX: 'start', overlayY: 'top' },
  { originX: 'end', originY: 'bottom', overlayX: 'end', overlayY: 'top' },
  { originX: 'start', originY: 'top', overlayX: 'start', overlayY: 'bottom' },
  { originX: 'end', originY: 'top', overlayX: 'end', overlayY: 'bottom' },
];
const EDGE = 8;
/** Milliseconds in which nobody clicks twice on purpose. */
const TWICE = 500;

interface OpenOverlay {
  ref: DialogRef;
  screen: Screen;
  component: Type<unknown>;
  since: number;
}

/** Modals and popovers. They keep the focus inside, close on Escape and give the focus back. */
@Injectable({ providedIn: 'root' })
export class Overlays {
  readonly #dialog = inject(Dialog);
  readonly #injector = inject(Injector);
  readonly #history = inject(BrowserHistory);
  #open: OpenOverlay[] = [];

  openModal(component: Type<unknown>, name: string, params: ScreenParams, options: ModalOptions): Promise<unknown> {
    // Questions may differ.
    if (options.role !== 'alertdialog' && this.#hasJustOpened(component)) return Promise.resolve(undefined);
    return this.#show('modal', component, name, params, options.closeOnOutside ?? true, {
      role: options.role ?? 'dialog',
      panelClass: ['modal', ...classes(options.style)],
      backdropClass: 'backdrop',
      positionStrategy: createGlobalPositionStrategy(this.#injector).centerHorizontally().centerVertically(),
      // On phones the keyboard would jump up before the person has seen the form.
      autoFocus: getScreenType() === ScreenType.phone ? 'dialog' : 'first-tabbable',
    });
  }

  openPopover(component: Type<unknown>, name: string, params: ScreenParams, options: PopoverOptions): Promise<unknown> {
    if (this.#hasJustOpened(component)) return Promise.resolve(undefined);
    const { box, element } = options;
    const origin = box
      ? { x: box.left, y: box.top, width: box.width, height: box.height }
      : (element ?? { x: innerWidth / 2, y: innerHeight / 3 });
    const position = createFlexibleConnectedPositionStrategy(this.#injector, origin)
      .withPositions(POSITIONS)
      .withViewportMargin(EDGE)
      .withPush(true)
      .withGrowAfterOpen(true);
    const closed = this.#show('popover', component, name, params, true, {
      panelClass: ['popover', ...classes(options.style)],
      hasBackdrop: !options.withoutBackdrop,
      backdropClass: 'backdrop-clear',
      positionStrategy: position,
      // What is higher than the window would run off it; so it scrolls.
      maxHeight: `calc(100dvh - ${2 * EDGE}px)`,
      scrollStrategy: createRepositionScrollStrategy(this.#injector),
      autoFocus: 'first-tabbable',
    });
    this.#followSize(this.#open.at(-1)!.ref);
    return closed;
  }

  /** Asks the topmost to close, as the back button does. */
  async closeTop(): Promise<'none' | 'closed' | 'kept'> {
    const top = this.#open.at(-1);
    if (!top) return 'none';
    return (await this.#dismiss(top)) ? 'closed' : 'kept';
  }

  closeAll(): void {
    for (const { ref } of [...this.#open].reverse()) ref.close();
  }

  /** Both clicks of a double click may have waited for the code that dialogs need, or that an area fetches itself. */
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
      result === undefined ? void this.#dismiss(open) : ref.close(result),
    );
    const ref: DialogRef = this.#dialog.open(component, {
      ...config,
      disableClose: true,
      closeOnNavigation: false,
      providers: [{ provide: Screen, useValue: screen }],
      bindings: declaredInputs(component, params).map((input) => inputBinding(input, () => screen.params()[input])),
    });
    const open: OpenOverlay = { ref, screen, component, since: performance.now() };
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
      ref.closed.subscribe((result) => {
        this.#open = this.#open.filter((other) => other !== open);
        this.#history.overlayClosed(place);
        resolve(result);
      });
    });
  }

  /** Closes without a result, unless the screen holds text that would be lost. */
  async #dismiss({ ref, screen }: OpenOverlay): Promise<boolean> {
    if (!((await screen.mayClose?.()) ?? true)) return false;
    ref.close();
    return true;
  }

  /** Content that grows after it has opened, such as a list that loads, stays on the screen. */
  #followSize(ref: DialogRef): void {
    const sizes = new ResizeObserver(() => ref.updatePosition());
    sizes.observe(ref.overlayRef.overlayElement);
    ref.closed.subscribe(() => sizes.disconnect());
  }
}

function classes(style: string | undefined): string[] {
  return style?.split(/\s+/).filter(Boolean) ?? [];
}

/** Screen readers call a dialog by its heading, which may come late, or give way to another once a record is read. */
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
