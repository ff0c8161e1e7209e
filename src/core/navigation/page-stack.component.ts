/*
 * Renders the open pages as stacked sections, of which only the current one is visible and usable.
 * The pages come from `Navigation`, reduced to those that have been on top at least once, and each
 * gets its own component, inputs and injector. When the current page changes, an effect stores
 * where the focus was, releases what closed pages held and then moves the focus into the new page.
 */
import { NgComponentOutlet } from '@angular/common';
import { Component, computed, effect, ElementRef, inject, untracked } from '@angular/core';
import { declaredInputs } from './declared-inputs';
import { Navigation, type OpenPage } from './navigation.service';

/** Shows the open page. Pages below it keep their state, scroll position and unsaved text. */
@Component({
  selector: 'page-stack',
  imports: [NgComponentOutlet],
  template: `
    @for (page of shown(); track page.id) {
      <section
        class="page"
        tabindex="-1"
        [class.below]="page !== navigation.page()"
        [inert]="page !== navigation.page()"
        [attr.data-page]="page.entry.name"
        [attr.data-direction]="navigation.direction()"
      >
        <ng-container *ngComponentOutlet="page.component; inputs: inputsOf(page); injector: page.injector" />
      </section>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      block-size: 100%;
      overflow: hidden;
    }
    .page {
      position: absolute;
      inset: 0;
      overflow: hidden;
      background: var(--ground);
      outline: none;
      display: flex;
      flex-direction: column;
    }
    .page > ::ng-deep * {
      flex: 1;
      min-block-size: 0;
    }
    /*
     * Hide the page without "display: none", which would reset its scroll position. With "content-visibility", Chromium
     * sometimes leaves the page hidden after a quick "back".
     */
    .below {
      visibility: hidden;
      pointer-events: none;
    }
    @media (max-width: 719px) and (prefers-reduced-motion: no-preference) {
      .page[data-direction='forward']:not(.below) {
        animation: arrive 200ms cubic-bezier(0.2, 0, 0, 1);
      }
      @keyframes arrive {
        from {
          transform: translateX(24%);
          opacity: 0;
        }
      }
    }
  `,
})
export class PageStackComponent {
  protected readonly navigation = inject(Navigation);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef);
  readonly #visited = new Set<number>();
  readonly #focused = new Map<number, Element | null>();

  /** Pages that the browser's history brings back are created when they are first shown. */
  protected readonly shown = computed(() => {
    const pages = this.navigation.pages();
    // With pages 1, 2 and 3 brought back, only 3 is created. When the list shrinks to 1 and 2,
    // page 2 is created and 1 still waits. The id is added before the filter runs, because a
    // change of this plain set would not trigger a new computation.
    const top = pages.at(-1);
    if (top) this.#visited.add(top.id);
    return pages.filter((page) => this.#visited.has(page.id));
  });

  constructor() {
    let last: OpenPage | undefined;
    let open: readonly OpenPage[] = [];
    effect(() => {
      const page = this.navigation.page();
      // Only a change of the current page may run the effect, so the list of pages is read
      // untracked.
      untracked(() => {
        if (page === last) return;
        const first = !last;
        // The effect runs before the template is updated. The page being left is not inert yet, so
        // its element still has the focus.
        if (last) this.#focused.set(last.id, document.activeElement);
        last = page;
        const now = this.navigation.pages();
        // On the way back, the page just left is itself a closed one. This must follow the storing
        // of its focus, to delete that entry again.
        for (const closed of open.filter(({ id }) => now.every((other) => other.id !== id))) this.#forget(closed);
        open = now;
        // The timeout lets the template render first, so that the new section exists and the old
        // one is marked as below. The first page doesn't take the focus.
        if (page && !first) setTimeout(() => this.#focus(page));
      });
    });
  }

  protected inputsOf({ component, screen }: OpenPage): Record<string, unknown> {
    // The template reads this signal, so `setParams` changes the inputs of the existing component
    // instead of creating it anew.
    const params = screen.params();
    return Object.fromEntries(declaredInputs(component, params).map((name) => [name, params[name]]));
  }

  /** The browser's history keeps closed pages. Remove what would keep their components and elements in memory. */
  #forget({ id, screen }: OpenPage): void {
    this.#focused.delete(id);
    delete screen.mayClose;
  }

  /**
   * Returns the focus to where the user left it. A new page gets the focus itself, unless it has already focused an
   * element.
   */
  #focus({ id }: OpenPage): void {
    const section = this.#host.nativeElement.querySelector<HTMLElement>('.page:not(.below)');
    const before = this.#focused.get(id);
    if (section?.contains(document.activeElement)) return;
    // An element that has been removed meanwhile is no longer inside the section, so the section
    // gets the focus instead.
    if (before instanceof HTMLElement && section?.contains(before)) before.focus({ preventScroll: true });
    else section?.focus({ preventScroll: true });
  }
}
