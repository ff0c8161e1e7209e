import {
  computed,
  inject,
  Injectable,
  Injector,
  reflectComponentType,
  signal,
  type Type,
  untracked,
} from '@angular/core';
import { Subject } from 'rxjs';
import { fixedPart, formatAddress } from './address';
import type { KnownScreen } from './area';
import { BrowserHistory } from './browser-history';
import type { Opening, ParamsOf, ResultOf, ScreenName, ScreenReference } from './names';
import type { ModalOptions, Overlays, PopoverOptions } from './overlays.service';
import { Registry } from './registry';
import { Screen, type ScreenParams } from './screen';
import { ScreenLoader } from './screen-loader.service';

/** A page on the stack. Pages below the top keep their state. */
export interface OpenPage {
  id: number;
  entry: KnownScreen;
  component: Type<unknown>;
  screen: Screen;
  injector: Injector;
  closed: (result: unknown) => void;
}

type Stack = readonly OpenPage[];

let nextId = 1;

/**
 * Opens and closes all screens. Pages are on a stack, with the root page at the bottom; modals and popovers are above
 * it. Screens open by name with parameters and return a result.
 */
@Injectable({ providedIn: 'root' })
export class Navigation {
  readonly #registry = inject(Registry);
  readonly #history = inject<BrowserHistory<Stack>>(BrowserHistory);
  readonly #injector = inject(Injector);
  readonly #loader = inject(ScreenLoader);
  readonly #stack = signal<Stack>([]);
  #overlays?: Overlays;
  /**
   * Overlays other than dialogs, such as the side menu on phones, with the function that closes them. The topmost is
   * last.
   */
  #covers: readonly { page: OpenPage | undefined; uncover: () => void }[] = [];
  /** A page that may close without being asked again, until the browser has gone back. */
  #letGo?: OpenPage | undefined;
  /** Number of the latest navigation. A page whose code arrives after a later navigation is dropped. */
  #latest = 0;
  #loading: { turn: number; name: ScreenName } | undefined;
  /**
   * The latest call for each dialog. If the user taps again while its code is loading, only the later call opens it:
   * that may be for another record.
   */
  readonly #asked = new Map<ScreenReference, symbol>();

  readonly pages = this.#stack.asReadonly();
  readonly page = computed(() => this.#stack().at(-1));
  readonly canGoBack = computed(() => this.#stack().length > 1);
  /** Name of the open page. */
  readonly activePage = computed(() => this.page()?.entry.name);
  /** The open page's name, and its address without parameters. The side menu finds its entry by one of these. */
  readonly identifiers = computed(() => {
    const entry = this.page()?.entry;
    return entry ? [entry.name, fixedPart(entry.address ?? '')].filter(Boolean) : [];
  });
  /** Direction of the last navigation, for the animation. */
  readonly direction = signal<'forward' | 'back' | 'root'>('root');
  readonly pageShown = new Subject<string>();
  /** Returns the page to show instead if the user may not open this one. */
  gate: (entry: KnownScreen) => ScreenName | undefined = () => undefined;

  /** Opens the page of the browser's address, else the given one. */
  async start(otherwise: ScreenName): Promise<void> {
    this.#history.start({
      closeTop: () => this.#closeTop(),
      mayLeave: () => this.mayLeave(),
      show: (stack, back) => (stack ? this.#show(stack, back ? 'back' : 'forward') : void this.#openHere(otherwise)),
    });
    await this.#openHere(otherwise);
  }

  /** Name of the page that is loading, else of the open one. */
  get headedFor(): ScreenName | undefined {
    return this.#loading?.turn === this.#latest ? this.#loading.name : this.activePage();
  }

  /** Opens the page of an address as the root. False if there is no such page. */
  async openAddress(address: string): Promise<boolean> {
    const found = await this.#registry.byAddress(address).catch(() => undefined);
    if (found) await this.#setRoot(found.entry.name, found.params);
    return !!found;
  }

  setRoot<Name extends ScreenName, Given extends ParamsOf<Name>>(
    name: Name,
    ...[params]: Opening<Name, Given>
  ): Promise<void> {
    return this.#setRoot(name, given(params));
  }

  async #setRoot(name: ScreenName, params: ScreenParams): Promise<void> {
    if (!(await this.mayLeave())) return;
    const page = await this.#load(name, params);
    if (!page) return;
    this.#overlays?.closeAll();
    // "Back" must not lead from the app to the sign-in.
    const replaces = !this.page() || (this.page()!.entry.public && !page.entry.public);
    this.#show([page], 'root');
    this.#history[replaces ? 'replace' : 'push'](this.#stack(), addressOf(page));
  }

  /** Opens a page above the open one. Resolves with its result when it closes. */
  async push<Name extends ScreenName, Given extends ParamsOf<Name>>(
    name: Name,
    ...[params]: Opening<Name, Given>
  ): Promise<ResultOf<Name> | undefined> {
    const page = await this.#load(name, given(params));
    if (!page) return undefined;
    return new Promise((resolve) => {
      page.closed = resolve as (result: unknown) => void;
      this.#show([...this.#stack(), page], 'forward');
      this.#history.push(this.#stack(), addressOf(page));
    });
  }

  /** Closes the open page unless it is the last one. A page that returns a result is not asked about unsaved text. */
  async back(result?: unknown): Promise<void> {
    const stack = this.#stack();
    const below = stack.at(-2);
    if (!below || (result === undefined && !(await this.mayLeave()))) return;
    stack.at(-1)!.closed(result);
    this.#letGo = stack.at(-1);
    // If the history has the page below, the browser's event shows it.
    if (!this.#history.backTo((view) => view.at(-1)?.id === below.id)) {
      this.#show(stack.slice(0, -1), 'back');
      this.#history.replace(this.#stack(), addressOf(below));
    }
  }

  /** Handles the device's back button: closes the topmost overlay, else goes back a page. False on the last page. */
  async handleBackButton(): Promise<boolean> {
    if ((await this.#closeTop()) !== 'none') return true;
    if (!this.canGoBack()) return false;
    await this.back();
    return true;
  }

  /** Resolves with the result when the modal closes; undefined if it closes without one. */
  async openModal<S extends ScreenReference, Given extends ParamsOf<S>>(
    screen: S,
    ...[params, options = {}]: Opening<S, Given, [options?: ModalOptions]>
  ): Promise<ResultOf<S, Given> | undefined> {
    const arrived = await this.#fetch(screen);
    if (!arrived) return undefined;
    const [component, overlays] = arrived;
    const closed = overlays.openModal(component, nameOf(screen), given(params), options);
    return closed as Promise<ResultOf<S, Given> | undefined>;
  }

  /** Opens a popover next to the tapped element or the given box. Resolves like `openModal`. */
  async openPopover<S extends ScreenReference, Given extends ParamsOf<S>>(
    screen: S,
    ...[params, options = {}]: Opening<S, Given, [options?: PopoverOptions]>
  ): Promise<ResultOf<S, Given> | undefined> {
    // Read the target now: it is null after the event.
    const at = options.event?.currentTarget ?? options.event?.target;
    const arrived = await this.#fetch(screen);
    if (!arrived) return undefined;
    const [component, overlays] = arrived;
    const place = { ...options, ...(at instanceof Element && { element: at }) };
    const closed = overlays.openPopover(component, nameOf(screen), given(params), place);
    return closed as Promise<ResultOf<S, Given> | undefined>;
  }

  /** Closes all dialogs, because a page opens below them. False if one with unsaved text stays open. */
  async makeRoom(): Promise<boolean> {
    let top = await this.#closeTop();
    while (top === 'closed') top = await this.#closeTop();
    return top === 'none';
  }

  /** Whether the open page may be left. Asks the user if it has unsaved text. */
  async mayLeave(): Promise<boolean> {
    const page = this.page();
    return page === this.#letGo || ((await page?.screen.mayClose?.()) ?? true);
  }

  /**
   * Call this when an overlay that is not a dialog opens: "back" closes it first. Returns a function to call when it
   * has closed.
   */
  coverPage(uncover: () => void): () => void {
    const place = this.#history.overlayOpened();
    const cover = { page: untracked(this.page), uncover };
    this.#covers = [...this.#covers, cover];
    return () => {
      this.#covers = this.#covers.filter((other) => other !== cover);
      this.#history.overlayClosed(place);
    };
  }

  /**
   * For a change of user or agency: closes all pages without asking and makes them unreachable. Only a page that needs
   * no sign-in stays open.
   */
  forget(): void {
    const page = this.page();
    const stays = page?.entry.public;
    this.#latest++;
    this.#overlays?.closeAll();
    for (const { uncover } of this.#covers) uncover();
    this.#history.forget();
    if (page) this.#show(stays ? [page] : [], 'root');
    if (stays) this.#history.replace(this.#stack(), addressOf(page));
  }

  async #openHere(otherwise: ScreenName): Promise<void> {
    const turn = this.#begin(otherwise);
    const found = await this.#registry.byAddress(location.hash).catch(() => undefined);
    if (turn !== this.#latest) return;
    const page = await this.#load(found?.entry.name ?? otherwise, found?.params ?? {});
    if (!page) return;
    this.#show([page], 'root');
    this.#history.replace(this.#stack(), addressOf(page));
  }

  #begin(name: ScreenName): number {
    const turn = ++this.#latest;
    this.#loading = { turn, name };
    return turn;
  }

  async #load(name: ScreenName, params: ScreenParams): Promise<OpenPage | undefined> {
    const turn = this.#begin(name);
    const asked = await this.#loader.entry(name);
    const instead = asked && this.gate(asked);
    if (instead && turn === this.#latest) this.#loading = { turn, name: instead };
    const entry = instead ? await this.#loader.entry(instead) : asked;
    const component = entry && (await this.#loader.load(entry));
    if (turn !== this.#latest) return undefined;
    this.#loading = undefined;
    if (!component) return undefined;
    return this.#page(entry, component, instead ? {} : params);
  }

  #page(entry: KnownScreen, component: Type<unknown>, params: ScreenParams): OpenPage {
    const id = nextId++;
    const screen = new Screen(
      'page',
      entry.name,
      params,
      (result) => void this.back(result),
      () => {
        if (this.page()?.id === id) this.#history.rename(this.#stack(), addressOf(this.page()!));
      },
    );
    return {
      id,
      entry,
      component,
      screen,
      injector: Injector.create({ parent: this.#injector, providers: [{ provide: Screen, useValue: screen }] }),
      closed: () => undefined,
    };
  }

  #show(stack: Stack, direction: 'forward' | 'back' | 'root'): void {
    const before = this.#stack();
    this.#letGo = undefined;
    this.direction.set(direction);
    this.#stack.set(stack);
    const top = stack.at(-1);
    for (const page of before) if (!stack.includes(page)) page.closed(undefined);
    if (before.includes(top!) && before.at(-1) !== top) top!.screen.shownAgain.next();
    if (top) this.pageShown.next(top.entry.name);
  }

  async #closeTop(): Promise<'none' | 'closed' | 'kept'> {
    const top = (await this.#overlays?.closeTop()) ?? 'none';
    // Ignore overlays of other pages on the stack.
    const cover = this.#covers.findLast(({ page }) => page === this.page());
    if (top !== 'none' || !cover) return top;
    this.#covers = this.#covers.filter((other) => other !== cover);
    cover.uncover();
    return 'closed';
  }

  /** The component and the overlay service. Undefined if the user has opened the same dialog again meanwhile. */
  async #fetch(screen: ScreenReference): Promise<[Type<unknown>, Overlays] | undefined> {
    const call = Symbol();
    this.#asked.set(screen, call);
    const component = await this.#loader.component(screen);
    if (!component) return undefined;
    const overlays = await this.#ready();
    // Questions are opened by component, and two at once are two different ones.
    if (typeof screen === 'string' && this.#asked.get(screen) !== call) return undefined;
    return [component, overlays];
  }

  async #ready(): Promise<Overlays> {
    if (!this.#overlays) {
      const { Overlays } = await import('./overlays.service');
      this.#overlays = this.#injector.get(Overlays);
    }
    return this.#overlays;
  }
}

/** Leaves out parameters without a value, so that the inputs keep their defaults. */
function given(params: object = {}): ScreenParams {
  return Object.fromEntries(Object.entries(params).filter(([, value]) => value !== undefined));
}

function nameOf(screen: ScreenReference): string {
  return typeof screen === 'string' ? screen : (reflectComponentType(screen)?.selector ?? screen.name);
}

function addressOf({ entry, screen }: OpenPage): string {
  return entry.address === undefined ? '' : formatAddress(entry.address, screen.params());
}
