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

/** A page on the stack. Pages below the top stay as they were left. */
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
 * The one way to move between screens. Pages stand on a stack whose bottom is the root; modals and
 * popovers stand above it. Every screen opens by name with parameters and hands back its result.
 */
@Injectable({ providedIn: 'root' })
export class Navigation {
  readonly #registry = inject(Registry);
  readonly #history = inject<BrowserHistory<Stack>>(BrowserHistory);
  readonly #injector = inject(Injector);
  readonly #loader = inject(ScreenLoader);
  readonly #stack = signal<Stack>([]);
  #overlays?: Overlays;
  /** What lies over pages and is no dialog, such as the menu of a phone, and how it closes; the topmost last. */
  #covers: readonly { page: OpenPage | undefined; uncover: () => void }[] = [];
  /** The page that has already agreed to go, while the browser is on its way back. */
  #letGo?: OpenPage | undefined;
  /** Each navigation has a number, so that a page that loads slowly never covers a later choice. */
  #latest = 0;
  #loading: { turn: number; name: ScreenName } | undefined;
  /** The last call for each dialog. While its code is on its way, a later tap wins, which may mean another record. */
  readonly #asked = new Map<ScreenReference, symbol>();

  readonly pages = this.#stack.asReadonly();
  readonly page = computed(() => this.#stack().at(-1));
  readonly canGoBack = computed(() => this.#stack().length > 1);
  /** The navigation name of the page that is shown. */
  readonly activePage = computed(() => this.page()?.entry.name);
  /** What the menu may know the shown page by: its navigation name, and its address without parameters. */
  readonly identifiers = computed(() => {
    const entry = this.page()?.entry;
    return entry ? [entry.name, fixedPart(entry.address ?? '')].filter(Boolean) : [];
  });
  /** Tells which way the last change went, for the movement on the screen. */
  readonly direction = signal<'forward' | 'back' | 'root'>('root');
  readonly pageShown = new Subject<string>();
  /** The page to show instead of one that may not open now. */
  gate: (entry: KnownScreen) => ScreenName | undefined = () => undefined;

  /** Starts with the page that the browser's address names, or with the given one. */
  async start(otherwise: ScreenName): Promise<void> {
    this.#history.start({
      closeTop: () => this.#closeTop(),
      mayLeave: () => this.mayLeave(),
      show: (stack, back) => (stack ? this.#show(stack, back ? 'back' : 'forward') : void this.#openHere(otherwise)),
    });
    await this.#openHere(otherwise);
  }

  /** The navigation name of the page that is on its way, else of the one that stands. */
  get headedFor(): ScreenName | undefined {
    return this.#loading?.turn === this.#latest ? this.#loading.name : this.activePage();
  }

  /** Opens the page that an address names as the root; false when it names none. */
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
    // Nobody goes back from the product to the sign-in.
    const replaces = !this.page() || (this.page()!.entry.public && !page.entry.public);
    this.#show([page], 'root');
    this.#history[replaces ? 'replace' : 'push'](this.#stack(), addressOf(page));
  }

  /** Opens a page above the open one; resolves with its result when it has closed. */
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

  /** Closes the open page; on the last one there is nowhere to go. A page that hands on a result has nothing to lose. */
  async back(result?: unknown): Promise<void> {
    const stack = this.#stack();
    const below = stack.at(-2);
    if (!below || (result === undefined && !(await this.mayLeave()))) return;
    stack.at(-1)!.closed(result);
    this.#letGo = stack.at(-1);
    // The browser shows the page when it has gone back to it.
    if (!this.#history.backTo((view) => view.at(-1)?.id === below.id)) {
      this.#show(stack.slice(0, -1), 'back');
      this.#history.replace(this.#stack(), addressOf(below));
    }
  }

  /** The device's back button: closes what stands above the page, else goes back a page; false on the last one. */
  async handleBackButton(): Promise<boolean> {
    if ((await this.#closeTop()) !== 'none') return true;
    if (!this.canGoBack()) return false;
    await this.back();
    return true;
  }

  /** Opens a modal; resolves with its result, or with nothing when it was closed without one. */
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

  /** Opens a popover beside what was tapped, or beside a box; resolves like a modal. */
  async openPopover<S extends ScreenReference, Given extends ParamsOf<S>>(
    screen: S,
    ...[params, options = {}]: Opening<S, Given, [options?: PopoverOptions]>
  ): Promise<ResultOf<S, Given> | undefined> {
    // The event's target is gone once the event is over.
    const at = options.event?.currentTarget ?? options.event?.target;
    const arrived = await this.#fetch(screen);
    if (!arrived) return undefined;
    const [component, overlays] = arrived;
    const place = { ...options, ...(at instanceof Element && { element: at }) };
    const closed = overlays.openPopover(component, nameOf(screen), given(params), place);
    return closed as Promise<ResultOf<S, Given> | undefined>;
  }

  /** A page opens below the dialogs, so these close first. False when one of them holds typed text and stays. */
  async makeRoom(): Promise<boolean> {
    let top = await this.#closeTop();
    while (top === 'closed') top = await this.#closeTop();
    return top === 'none';
  }

  /** Whether the open page lets go; it asks the person where typed text would be lost. */
  async mayLeave(): Promise<boolean> {
    const page = this.page();
    return page === this.#letGo || ((await page?.screen.mayClose?.()) ?? true);
  }

  /**
   * Something that is no dialog now lies over the page: going back closes it first. Gives back what
   * to call when it has closed.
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
   * Another person or agency comes next: leaves every page without asking and forgets the way to it.
   * Only a page that opens without a sign-in stays.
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
    // What another page has opened above itself stays with it.
    const cover = this.#covers.findLast(({ page }) => page === this.page());
    if (top !== 'none' || !cover) return top;
    this.#covers = this.#covers.filter((other) => other !== cover);
    cover.uncover();
    return 'closed';
  }

  /** A dialog's code, and what dialogs stand in; nothing where a later call for it has taken its place. */
  async #fetch(screen: ScreenReference): Promise<[Type<unknown>, Overlays] | undefined> {
    const call = Symbol();
    this.#asked.set(screen, call);
    const component = await this.#loader.component(screen);
    if (!component) return undefined;
    const overlays = await this.#ready();
    // Questions have no names, and two that come at once are two.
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

/** A parameter without a value leaves its input at its default. */
function given(params: object = {}): ScreenParams {
  return Object.fromEntries(Object.entries(params).filter(([, value]) => value !== undefined));
}

function nameOf(screen: ScreenReference): string {
  return typeof screen === 'string' ? screen : (reflectComponentType(screen)?.selector ?? screen.name);
}

function addressOf({ entry, screen }: OpenPage): string {
  return entry.address === undefined ? '' : formatAddress(entry.address, screen.params());
}
