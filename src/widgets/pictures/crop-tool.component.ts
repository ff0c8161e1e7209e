/*
 * Lets users choose a square part of a picture by changing a crop, while the frame on the screen
 * stays still. The crop is kept in pixels of the turned picture, and the picture's position and
 * the slider's value are computed from it. Loading a picture resets everything; afterwards
 * pointers, wheel, keys and slider all end in one setter that keeps the crop within its limits.
 * Quarter turns change crop and turn count together. The parent waits for the ready signal and
 * then asks for the result.
 */
import { Component, computed, type ElementRef, input, output, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type Crop, drawCrop, keepInside, middleCrop, sideLimits, type Size, turn, turnedSize, zoom } from './crop';

/** How far an arrow key moves the picture, as a share of the frame's side, and the factor by which a key zooms. */
const STEP = 0.05;
const MAGNIFY = 1.1;

/** Moves, zooms and turns a picture behind a fixed square or circle: by touch, mouse or keyboard. */
@Component({
  selector: 'crop-tool',
  imports: [TranslatePipe],
  template: `
    <div
      #stage
      class="stage"
      tabindex="0"
      role="group"
      [attr.aria-label]="'crop_area' | translate"
      aria-describedby="crop-help"
      (pointerdown)="grab($event)"
      (pointermove)="drag($event)"
      (pointerup)="release($event)"
      (pointercancel)="release($event)"
      (wheel)="onWheel($event)"
      (keydown)="onKey($event)"
    >
      <div #frame class="frame" [class.rounded]="rounded()">
        <img
          #picture
          [src]="address()"
          alt=""
          draggable="false"
          [style.left.%]="place().left"
          [style.top.%]="place().top"
          [style.width.%]="place().width"
          [style.rotate.deg]="turns() * 90"
          (load)="begin()"
          (error)="unreadable.emit()"
        />
        <div class="mask"></div>
      </div>
    </div>
    <div class="tools">
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'turn_left' | translate"
        [title]="'turn_left' | translate"
        (click)="turnBy(3)"
      >
        <i class="icon" aria-hidden="true">rotate_left</i>
      </button>
      <i class="icon quiet" aria-hidden="true">zoom_out</i>
      <input
        type="range"
        min="0"
        max="100"
        step="any"
        [attr.aria-label]="'magnify' | translate"
        [value]="magnified()"
        (input)="magnify($event)"
      />
      <i class="icon quiet" aria-hidden="true">zoom_in</i>
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'turn_right' | translate"
        [title]="'turn_right' | translate"
        (click)="turnBy(1)"
      >
        <i class="icon" aria-hidden="true">rotate_right</i>
      </button>
    </div>
    <p id="crop-help" class="help">
      <span class="mouse">{{ 'crop_help_mouse' | translate }}</span>
      <span class="touch">{{ 'crop_help_touch' | translate }}</span>
    </p>
  `,
  styleUrl: './crop-tool.component.css',
})
export class CropToolComponent {
  readonly address = input.required<string>();
  /**
   * The frame is a circle. Otherwise it is a square, which may be larger than the picture, so that a whole logo fits.
   */
  readonly rounded = input(false);
  /** The browser can't show the file as a picture. */
  readonly unreadable = output<void>();

  protected readonly picture = viewChild.required<ElementRef<HTMLImageElement>>('picture');
  protected readonly frame = viewChild.required<ElementRef<HTMLElement>>('frame');
  protected readonly stage = viewChild.required<ElementRef<HTMLElement>>('stage');
  /**
   * Counts quarter turns clockwise and only grows until the next picture loads: a turn to the left
   * adds three.
   */
  protected readonly turns = signal(0);
  /**
   * A size of 1 by 1 until a picture has loaded, so that the computed values below never divide by
   * zero.
   */
  readonly #natural = signal<Size>({ width: 1, height: 1 });
  readonly #crop = signal<Crop>({ x: 0.5, y: 0.5, side: 1 });
  readonly #size = computed(() => turnedSize(this.#natural(), this.turns()));
  /**
   * The latest event of each pressed pointer, by its id; the next move is measured from it.
   */
  readonly #pointers = new Map<number, PointerEvent>();
  readonly ready = signal(false);

  /** The position of the picture relative to the frame, in percent. */
  protected readonly place = computed(() => {
    // Left and top give the picture's center: 50 percent is the middle of the frame, plus the
    // distance between the centers of picture and crop. The width is that of the unturned picture,
    // because the rotation is applied to the element separately. A 4000 by 3000 photo with a
    // centered side of 3000 gets 50, 50 and 133.3.
    const { x, y, side } = this.#crop();
    const { width, height } = this.#size();
    return {
      left: 50 + ((width / 2 - x) / side) * 100,
      top: 50 + ((height / 2 - y) / side) * 100,
      width: (this.#natural().width / side) * 100,
    };
  });
  /** The zoom from 0 to 100. Each step zooms by the same factor. */
  protected readonly magnified = computed(() => {
    // With limits of 375 and 3000, a side of 3000 gives 0, 375 gives 100, and about 1061 gives 50.
    // The limits differ at least by a factor of 8, so the divisor isn't zero.
    const [shortest, longest] = sideLimits(this.#size(), !this.rounded());
    return (Math.log(longest / this.#crop().side) / Math.log(longest / shortest)) * 100;
  });

  /** The picture inside the frame. */
  result(type: 'image/jpeg' | 'image/png'): Promise<Blob> {
    return drawCrop(this.picture().nativeElement, this.#crop(), this.turns(), type);
  }

  protected begin(): void {
    const { naturalWidth, naturalHeight } = this.picture().nativeElement;
    // Without a width or height the limits of the crop would be zero, so such a picture counts as
    // unreadable.
    if (!naturalWidth || !naturalHeight) return this.unreadable.emit();
    this.turns.set(0);
    this.#natural.set({ width: naturalWidth, height: naturalHeight });
    this.#crop.set(middleCrop(this.#natural()));
    this.ready.set(true);
    // With the focus on the stage the keys work at once, and the page doesn't jump to it.
    this.stage().nativeElement.focus({ preventScroll: true });
  }

  protected turnBy(quarters: number): void {
    for (let i = 0; i < quarters; i++) {
      // The crop must turn before the count rises, because turn() needs the height from before the
      // turn and the size follows the count. In a 4000 by 3000 photo, y = 400 becomes x = 3000 -
      // 400 = 2600.
      this.#crop.set(turn(this.#crop(), this.#size()));
      this.turns.update((turns) => turns + 1);
    }
  }

  protected magnify(event: Event): void {
    const [shortest, longest] = sideLimits(this.#size(), !this.rounded());
    // The inverse of the slider's computed value: between 3000 and 375, a value of 50 gives 3000 *
    // (1 / 8) ** 0.5, about 1061.
    const side = longest * (shortest / longest) ** (Number((event.target as HTMLInputElement).value) / 100);
    this.#set({ ...this.#crop(), side });
  }

  protected grab(event: PointerEvent): void {
    // Capturing the pointer keeps its moves coming when it leaves the stage.
    this.stage().nativeElement.setPointerCapture(event.pointerId);
    this.#pointers.set(event.pointerId, event);
  }

  protected release(event: PointerEvent): void {
    // A pointer left in the map would count as a second finger in the next drag.
    this.#pointers.delete(event.pointerId);
  }

  /** One finger moves the picture; two fingers also zoom. */
  protected drag(event: PointerEvent): void {
    const before = this.#pointers.get(event.pointerId);
    // A mouse that moves without a pressed button has no entry and is ignored.
    if (!before) return;
    const other = [...this.#pointers.values()].find(({ pointerId }) => pointerId !== event.pointerId);
    this.#pointers.set(event.pointerId, event);
    // With two fingers, each one's move shifts the point between them by half. When both move 10
    // pixels, the picture moves 5 + 5.
    const share = other ? 0.5 : 1;
    const length = this.frame().nativeElement.clientWidth;
    this.#move(
      ((before.clientX - event.clientX) / length) * share,
      ((before.clientY - event.clientY) / length) * share,
    );
    if (!other) return;
    const apart = (from: PointerEvent): number =>
      Math.hypot(from.clientX - other.clientX, from.clientY - other.clientY) || 1;
    this.#zoom(apart(event) / apart(before), (event.clientX + other.clientX) / 2, (event.clientY + other.clientY) / 2);
  }

  protected onWheel(event: WheelEvent): void {
    event.preventDefault();
    // The exponential makes equal scrolling up and down cancel out: a delta of -100 zooms by about
    // 1.22, and 100 by its inverse.
    this.#zoom(Math.exp(-event.deltaY / 500), event.clientX, event.clientY);
  }

  protected onKey(event: KeyboardEvent): void {
    // The frame moves against the arrow, so that the picture itself moves in the arrow's
    // direction.
    const acts: Record<string, () => void> = {
      ArrowLeft: () => this.#move(STEP, 0),
      ArrowRight: () => this.#move(-STEP, 0),
      ArrowUp: () => this.#move(0, STEP),
      ArrowDown: () => this.#move(0, -STEP),
      '+': () => this.#set(zoom(this.#crop(), MAGNIFY)),
      '=': () => this.#set(zoom(this.#crop(), MAGNIFY)),
      '-': () => this.#set(zoom(this.#crop(), 1 / MAGNIFY)),
    };
    const act = acts[event.key];
    // Combinations with Ctrl or Meta stay with the browser, such as those that zoom the page.
    if (!act || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    act();
  }

  /** Moves the frame over the picture. 1 stands for the frame's side. */
  #move(right: number, down: number): void {
    // Scaling by the side makes a step equally long on the screen at any zoom.
    const { x, y, side } = this.#crop();
    this.#set({ x: x + right * side, y: y + down * side, side });
  }

  #zoom(factor: number, clientX: number, clientY: number): void {
    const { left, top, width } = this.frame().nativeElement.getBoundingClientRect();
    // The limits of the side become limits of the factor: at a side of 400 with a shortest of 375,
    // a factor of 2 shrinks to about 1.07.
    const [shortest, longest] = sideLimits(this.#size(), !this.rounded());
    const { side } = this.#crop();
    // Limit the factor first: otherwise the picture would still move at the maximum zoom.
    const allowed = Math.min(side / shortest, Math.max(side / longest, factor));
    // Subtracting a half turns the position within the frame into a distance from its center, from
    // -0.5 at one edge to 0.5 at the other.
    this.#set(zoom(this.#crop(), allowed, (clientX - left) / width - 0.5, (clientY - top) / width - 0.5));
  }

  #set(crop: Crop): void {
    this.#crop.set(keepInside(crop, this.#size(), !this.rounded()));
  }
}
