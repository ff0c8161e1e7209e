import { CdkConnectedOverlay, type ConnectedPosition, FlexibleConnectedPositionStrategy } from '@angular/cdk/overlay';
import {
  Component,
  computed,
  DOCUMENT,
  effect,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';

/** Between the list and the edge of the screen, in pixels. */
const MARGIN = 8;

/**
 * Shows `<suggestion-row>`s below a field, or above it where there is no room, while the focus stays in the field.
 * Visible as long as it exists. Content marked `note` comes first, such as "not found".
 */
@Component({
  selector: 'suggestion-list',
  imports: [CdkConnectedOverlay],
  template: `
    <ng-template
      cdkConnectedOverlay
      [cdkConnectedOverlayOrigin]="box()"
      [cdkConnectedOverlayOpen]="true"
      [cdkConnectedOverlayPositions]="positions"
      [cdkConnectedOverlayMatchWidth]="true"
      [cdkConnectedOverlayUsePopover]="'inline'"
      [cdkConnectedOverlayDisableClose]="true"
    >
      <div
        #wrap
        class="options-wrap"
        [style.--room.px]="room()"
        [class.empty]="empty()"
        [class.options-wrap-scroll]="low()"
        [class.away]="away()"
        (mousedown)="$event.preventDefault()"
      >
        <ng-content select="[note]" />
        <div
          #list
          role="listbox"
          [id]="listId()"
          [attr.aria-label]="label()"
          (scroll)="list.scrollTop + 3 * list.clientHeight > list.scrollHeight && nearEnd.emit()"
        >
          <ng-content />
        </div>
      </div>
    </ng-template>
  `,
  styles: `
    :host {
      display: none;
    }
    .options-wrap {
      display: flex;
      flex-direction: column;
      inline-size: 100%;
      max-block-size: min(340px, 50dvh, var(--room, 100dvh));
      padding: 4px;
      border-radius: var(--corner-card);
      background: var(--card);
      box-shadow: var(--shadow);
    }
    [role='listbox'] {
      min-block-size: 0;
      overflow: auto;
      overscroll-behavior: contain;
    }
    .options-wrap-scroll {
      max-block-size: min(220px, 50dvh, var(--room, 100dvh));
    }
    .away {
      visibility: hidden;
    }
  `,
})
export class SuggestionListComponent {
  /** The native input, whose `aria-controls` must be `listId`. */
  readonly field = input.required<HTMLElement>();
  readonly listId = input.required<string>();
  /** Already in the user's language. */
  readonly label = input.required<string>();
  readonly empty = input(false);
  readonly low = input(false);
  /** The user has scrolled near the end: draw more rows. */
  readonly nearEnd = output<void>();

  protected readonly box = computed(() => this.field().closest('.field-box') ?? this.field());
  protected readonly positions: ConnectedPosition[] = [
    { originX: 'start', originY: 'bottom', overlayX: 'start', overlayY: 'top' },
    { originX: 'start', originY: 'top', overlayX: 'start', overlayY: 'bottom' },
  ];
  private readonly overlay = viewChild.required(CdkConnectedOverlay);
  private readonly wrap = viewChild<ElementRef<HTMLElement>>('wrap');
  /** The most space above or below the field. */
  protected readonly room = signal<number | undefined>(undefined);
  /** The field has scrolled out of view. */
  protected readonly away = signal(false);

  constructor() {
    fromEvent(inject(DOCUMENT), 'scroll', { capture: true, passive: true })
      .pipe(takeUntilDestroyed())
      .subscribe(({ target }) => target instanceof Element && this.#follow(target));
    // Rows arrive after the list has opened, and the keyboard of a phone slides in later, too.
    effect((onCleanup) => {
      const wrap = this.wrap()?.nativeElement;
      if (!wrap) return;
      const grown = new ResizeObserver(() => this.#fit());
      grown.observe(wrap);
      const uncovered =
        window.visualViewport && fromEvent(window.visualViewport, 'resize').subscribe(() => this.#fit());
      onCleanup(() => {
        grown.disconnect();
        uncovered?.unsubscribe();
      });
    });
  }

  /** Places the list where it has room on the part of the screen that the keyboard doesn't cover. */
  #fit(): void {
    const { offsetTop: top = 0, height = innerHeight } = window.visualViewport ?? {};
    const [box, bottom] = [this.box().getBoundingClientRect(), top + height];
    this.room.set(Math.max(bottom - box.bottom, box.top - top) - MARGIN);
    const { overlayRef } = this.overlay();
    const strategy = overlayRef.getConfig().positionStrategy;
    if (strategy instanceof FlexibleConnectedPositionStrategy)
      strategy.withViewportMargin({ top, bottom: Math.max(innerHeight - bottom, 0) });
    overlayRef.updatePosition();
  }

  /** Moves the list with the field when an element around them scrolls. */
  #follow(scroller: Element): void {
    if (!scroller.contains(this.field())) return;
    const [view, box] = [scroller.getBoundingClientRect(), this.box().getBoundingClientRect()];
    this.away.set(box.bottom <= view.top || box.top >= view.bottom);
    this.overlay().overlayRef.updatePosition();
  }
}
