import {
  afterNextRender,
  booleanAttribute,
  Component,
  type ElementRef,
  inject,
  DestroyRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * The layout of a details screen: a fixed bar, a head that scrolls away, tabs that stick below the bar, the content of
 * the chosen tab, and a fixed `foot`.
 *
 *     <details-frame addLabel="add" (add)="…">
 *       <my-toolbar bar /> <my-head head /> <tab-bar tabs … />
 *       <my-data />
 *     </details-frame>
 */
@Component({
  selector: 'details-frame',
  imports: [TranslatePipe],
  template: `
    <ng-content select="[bar]" />
    <div #area class="area" [id]="contentId()">
      <div #head><ng-content select="[head]" /></div>
      <div
        #tabs
        class="tabs"
        [class.below-bar]="barOverHead()"
        [style.top.px]="tabsRest() || null"
        [style.translate]="tabsFixed() && tabsRest() ? '0 -' + tabsRest() + 'px' : null"
      >
        <ng-content select="[tabs]" />
      </div>
      <div class="body"><ng-content /></div>
    </div>
    <div class="above-foot">
      @if (addLabel()) {
        <button
          type="button"
          class="button main floating"
          [disabled]="addDisabled()"
          [attr.aria-label]="addLabel() | translate"
          (click)="add.emit($event)"
        >
          <i class="icon" aria-hidden="true">{{ addIcon() }}</i>
        </button>
      }
    </div>
    <ng-content select="[foot]" />
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      flex-direction: column;
      block-size: 100%;
      background: var(--ground);
    }
    .area {
      position: relative;
      display: flex;
      flex: 1;
      flex-direction: column;
      min-block-size: 0;
      overflow: hidden auto;
      overscroll-behavior: contain;
    }
    .area > * {
      flex: none;
    }
    .tabs {
      position: sticky;
      inset-block-start: 0;
      z-index: 2;
    }
    .below-bar {
      inset-block-start: calc(55px + env(safe-area-inset-top));
    }
    .above-foot {
      position: relative;
      z-index: 3;
    }
    .floating {
      position: absolute;
      inset: auto 16px max(16px, env(safe-area-inset-bottom)) auto;
      inline-size: 60px;
      block-size: 60px;
      border-radius: 16px;
      box-shadow: var(--shadow);
    }
    .floating .icon {
      font-size: 26px;
    }
    /* The keyboard moves the button up, over the note's own "save". */
    .area:has(note-editor:focus-within) ~ .above-foot {
      display: none;
    }
    .body {
      flex: 1 0 auto;
    }
  `,
})
export class DetailsFrameComponent {
  /** The id of the scrolling element. */
  readonly contentId = input('');
  /** The bar lies over the head, such as over a photo. The tabs then stick below the bar. */
  readonly barOverHead = input(false, { transform: booleanAttribute });
  /** The translation key of a floating button; without it there is none. */
  readonly addLabel = input('');
  readonly addIcon = input('add');
  readonly addDisabled = input(false);
  /** `scrolled` is true once at most this much of the head is still in view, in pixels. */
  readonly rest = input(80);
  /** The tabs stick to the bar once at most this much of the head is still in view, and cover it. */
  readonly tabsRest = input(0);
  readonly add = output<Event>();
  /** Whether the head has scrolled out of view, or nearly. */
  readonly scrolledChange = output<boolean>();
  readonly scrolled = signal(false);
  /** Whether the tabs stick to the bar. */
  readonly tabsFixed = signal(false);

  protected readonly area = viewChild.required<ElementRef<HTMLElement>>('area');
  protected readonly head = viewChild.required<ElementRef<HTMLElement>>('head');
  protected readonly tabs = viewChild.required<ElementRef<HTMLElement>>('tabs');

  constructor() {
    const gone = new AbortController();
    inject(DestroyRef).onDestroy(() => gone.abort());
    // Not as a template listener, which would check the screen for changes at every scroll event.
    afterNextRender(() =>
      this.area().nativeElement.addEventListener('scroll', () => this.#follow(), {
        passive: true,
        signal: gone.signal,
      }),
    );
  }

  /** Scrolls to the top for another record, or just below the tabs for another tab. */
  scrollToStart(ofTab = false, behavior: 'auto' | 'smooth' = 'auto'): void {
    const area = this.area().nativeElement;
    area.style.scrollBehavior = behavior;
    area.scrollTop = ofTab ? Math.min(area.scrollTop, this.#tabsStop()) : 0;
    // Lists in the page correct its position, which must have effect at once.
    area.style.scrollBehavior = '';
  }

  #follow(): void {
    const { scrollTop } = this.area().nativeElement;
    const scrolled = scrollTop > this.#headHeight() - this.rest();
    this.tabsFixed.set(scrollTop > 0 && scrollTop >= this.#tabsStop());
    if (scrolled === this.scrolled()) return;
    this.scrolled.set(scrolled);
    this.scrolledChange.emit(scrolled);
  }

  /** The scroll position at which the tabs start to stick. */
  #tabsStop(): number {
    return this.#headHeight() - (parseFloat(getComputedStyle(this.tabs().nativeElement).top) || 0);
  }

  #headHeight(): number {
    return this.head().nativeElement.offsetHeight;
  }
}
