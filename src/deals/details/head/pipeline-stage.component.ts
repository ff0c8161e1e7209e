/*
 * Draws the stages as a bar that centers the current one and can be dragged with the mouse. A drag
 * also ends in a click on a button, so the pointer handlers add up the distance moved and
 * `setStage` uses it to tell the two apart. The position comes from the parent, so the marks move
 * only when the parent passes a new one.
 */
import { afterRenderEffect, Component, type ElementRef, input, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { Pipeline } from '../../pipelines/pipeline';

/** Smaller movements of the mouse still count as a click. */
const CLICK_PIXELS = 5;

/**
 * The stages of a group, marked up to the deal's stage. A click doesn't change the stage; the parent component does.
 */
@Component({
  selector: 'pipeline-stage',
  imports: [TranslateKnownPipe, TranslatePipe],
  template: `
    <ol
      #list
      [attr.aria-label]="'deal_stages' | translate"
      (pointerdown)="enableSlide($event)"
      (pointermove)="moveSlide($event)"
      (pointerup)="disableSlide()"
      (pointerleave)="disableSlide()"
    >
      @for (stage of pipelineItems(); track stage.db_id) {
        @let name = stage.name | translateKnown;
        @let passed = stage.position < stagePosition();
        <li [class.pipeline-completed]="stage.position <= stagePosition()" [class.passed]="passed">
          <!-- Use aria-disabled: users can still drag the bar, and read it with the keyboard. -->
          <button
            type="button"
            [title]="name"
            [attr.aria-label]="name"
            [attr.aria-current]="stage.position === stagePosition() ? 'step' : null"
            [attr.aria-disabled]="disabled() || null"
            (click)="setStage(stage, $event)"
          >
            @if (passed) {
              <i class="icon" aria-hidden="true">done</i>
            } @else {
              <span>{{ name }}</span>
            }
          </button>
        </li>
      }
    </ol>
  `,
  styleUrl: './pipeline-stage.component.css',
  host: { class: 'stage-bar-component', '[attr.disabled]': 'disabled() || null' },
})
export class PipelineStageComponent {
  readonly pipelineItems = input.required<readonly Pipeline[]>();
  readonly stagePosition = input.required<number>();
  readonly disabled = input(false);
  /** Emits the key of the clicked stage. */
  readonly updateStage = output<number>();

  private readonly list = viewChild.required<ElementRef<HTMLElement>>('list');
  #scroller = false;
  #lastClientX = 0;
  /**
   * The pixels moved since the last press, in either direction.
   */
  #dragged = 0;

  constructor() {
    afterRenderEffect(() => {
      // Read only to track it. The query below isn't reactive, so without this line the bar
      // wouldn't center again after a change of stage.
      this.stagePosition();
      const list = this.list().nativeElement;
      const current = list.querySelector('[aria-current]')?.parentElement;
      // Centers the stage: one that is 100 wide at offset 400 in a list 300 wide gives 400 - (300
      // - 100) / 2 = 300.
      if (current) list.scrollLeft = current.offsetLeft - (list.clientWidth - current.offsetWidth) / 2;
    });
  }

  protected setStage({ db_id, position }: Pipeline, click: MouseEvent): void {
    // `detail` is 0 for clicks by keyboard, which can't end a drag.
    const endsDrag = click.detail > 0 && this.#dragged > CLICK_PIXELS;
    // `aria-disabled` doesn't stop clicks, so the disabled state must be checked here.
    if (!endsDrag && !this.disabled() && position !== this.stagePosition()) this.updateStage.emit(db_id!);
  }

  /** Scrolls by dragging with the mouse. Touch scrolling is native. */
  protected enableSlide({ pointerType, clientX }: PointerEvent): void {
    this.#scroller = pointerType === 'mouse';
    this.#lastClientX = clientX;
    // Reset at the next press and not at the release, because the click comes after `pointerup`
    // and still needs the distance.
    this.#dragged = 0;
  }

  protected moveSlide({ clientX }: PointerEvent): void {
    if (!this.#scroller) return;
    const moved = clientX - this.#lastClientX;
    // The content follows the pointer: moving 40 to the right turns a `scrollLeft` of 100 into 60.
    this.list().nativeElement.scrollLeft -= moved;
    // Absolute steps are added, so going 10 right and 10 back counts as 20 and not as a click.
    this.#dragged += Math.abs(moved);
    this.#lastClientX = clientX;
  }

  protected disableSlide(): void {
    this.#scroller = false;
  }
}
