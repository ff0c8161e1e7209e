/*
 * Runs the dialog around the slides. The viewer's `pictures` and `index` are the shared state: one
 * effect builds a Slides for the current addresses, another moves it when the index changes.
 * Swipes and load results come back through `onChange`, which writes the viewer's index and the
 * local `state`. Keys change the index or toggle the zoom, and the screen closes when the viewer
 * is gone or has no pictures.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { isSafeAddress } from '#platform/device/safe-address';
import { prepareSafeUrl } from '#core/utils/app-utils';
import type { Picture } from './picture';
import type { PictureViewerComponent } from './picture-viewer.component';
import { Slides, type SlideState } from './slides';

/** The dialog of a `picture-viewer`. Its code loads with the first one. */
@Component({
  selector: 'picture-stage',
  imports: [NgTemplateOutlet, TranslatePipe],
  templateUrl: './picture-stage.component.html',
  styleUrl: './picture-stage.component.css',
  // The styles also apply to elements of the library and to buttons from the screen.
  encapsulation: ViewEncapsulation.None,
  host: { '(document:keydown)': 'keydown($event)' },
})
export class PictureStageComponent {
  readonly viewer = input.required<PictureViewerComponent>();
  readonly screen = inject<Screen<true>>(Screen);

  private readonly room = viewChild.required<ElementRef<HTMLElement>>('room');
  readonly #translate = inject(TranslateService);
  /**
   * Compared by content, so a new list with the same addresses, such as after an edited
   * description, doesn't rebuild the slides and lose the zoom.
   */
  readonly #addresses = computed(() => this.viewer().pictures().map(addressOf), {
    equal: (a, b) => a.length === b.length && a.every((address, index) => address === b[index]),
  });
  protected readonly count = computed(() => this.#addresses().length);
  /**
   * Keeps the index inside the list after pictures were removed: index 2 with two pictures left
   * becomes 1. An empty list gives 0, not -1.
   */
  protected readonly index = computed(() => Math.max(0, Math.min(this.viewer().index(), this.count() - 1)));
  protected readonly picture = computed(() => this.viewer().pictures()[this.index()]);
  /** Pipes return text instead of a `SafeResourceUrl` when they don't trust an address. */
  protected readonly frame = computed(() => (typeof this.picture()?.frame === 'object' ? this.picture()!.frame : null));
  protected readonly state = signal<SlideState>('loading');
  protected slides?: Slides;

  constructor() {
    effect(() => {
      if (this.viewer().gone() || !this.count()) untracked(() => this.screen.close(true));
    });
    // Runs after rendering because the slides need the `room` element. The cleanup runs before the
    // next list is shown and on destroy, so two Slides never share the room. `untracked` keeps the
    // index read in `#show` from rebuilding them at each step.
    afterRenderEffect((onCleanup) => {
      const addresses = this.#addresses();
      if (addresses.length) onCleanup(untracked(() => this.#show(addresses)));
    });
    // Also runs after a swipe has set the index, but then Slides is already there and ignores the
    // call.
    afterRenderEffect(() => {
      const index = this.index();
      untracked(() => this.slides?.goTo(index));
    });
  }

  /** Shows the next or previous picture, and continues at the other end. */
  protected step(by: number): void {
    // Adding the count avoids a negative remainder: from 0 back by one with five pictures is (0 -
    // 1 + 5) % 5 = 4.
    this.viewer().index.set((this.index() + by + this.count()) % this.count());
  }

  protected keydown(event: KeyboardEvent): void {
    const target = event.target as HTMLElement;
    // Ignore keys for a menu or dialog above. If a focused button was removed, the focus is on the body.
    const here = target === document.body || target.closest('.cdk-overlay-pane')?.contains(this.room().nativeElement);
    // Text fields need the arrows and letters themselves, and combinations such as Alt+Left belong
    // to the browser.
    if (!here || target.matches('input, textarea') || event.altKey || event.ctrlKey || event.metaKey) return;
    const keys: Record<string, () => void> = {
      ArrowLeft: () => this.step(-1),
      ArrowRight: () => this.step(1),
      Home: () => this.viewer().index.set(0),
      End: () => this.viewer().index.set(this.count() - 1),
      z: () => this.slides?.toggleZoom(),
    };
    // Only keys with an action here lose their default behavior.
    if (!keys[event.key]) return;
    event.preventDefault();
    keys[event.key]!();
  }

  #show(addresses: readonly string[]): () => void {
    const room = this.room().nativeElement;
    const slides = (this.slides = new Slides(room, {
      addresses,
      index: this.index(),
      describe: (index) =>
        this.viewer().pictures()[index]?.description || (this.#translate.instant('picture') as string),
      onChange: (index, state) => {
        // Once the parent has removed the viewer, its `index` can no longer emit, so a late change
        // is not written.
        if (!this.viewer().gone()) this.viewer().index.set(index);
        this.state.set(state);
      },
      onDismiss: () => this.screen.close(true),
    }));
    const size = new ResizeObserver(() => slides.resize());
    size.observe(room);
    // Stops observing first, so no resize reaches slides that were removed. Clearing the field
    // turns later calls from keys and effects into no-ops.
    return () => {
      size.disconnect();
      slides.remove();
      this.slides = undefined;
    };
  }
}

/**
 * An empty string keeps the place of a picture that can't be a slide, so indexes match `pictures`.
 * That applies to each picture with a `frame`, even null, and to addresses that isSafeAddress
 * refuses.
 */
function addressOf({ url, frame }: Picture): string {
  return frame === undefined && url && isSafeAddress(url) ? prepareSafeUrl(url) : '';
}
