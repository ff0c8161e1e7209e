/*
 * Chooses what to show from its inputs alone: a sentence with a bar while `progress` is set,
 * otherwise the failed names with their buttons, or nothing if there are none. Progress comes
 * first, so failures stay hidden until it is undefined. The strip itself neither uploads nor
 * clears anything; its outputs leave that to the parent.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadBarComponent } from './load-bar.component';

/** Shows the progress above a list while files are uploaded, then the names of those that failed. */
@Component({
  selector: 'upload-strip',
  imports: [LoadBarComponent, TranslatePipe],
  template: `
    @if (progress(); as progress) {
      <div class="strip" role="status">
        {{ sendingText() | translate: progress }}
        <load-bar
          [attr.aria-label]="sendingText() | translate: progress"
          [progress]="(progress.done / progress.count) * 100"
        />
      </div>
    } @else if (failedNames().length) {
      <div class="strip failed" role="alert">
        <p>{{ failedText() | translate: { names: failedNames().join(', ') } }}</p>
        @if (mayRetry()) {
          <button type="button" class="button" (click)="again.emit()">{{ 'try_again' | translate }}</button>
        }
        <button type="button" class="icon-button" [attr.aria-label]="'discard' | translate" (click)="discarded.emit()">
          <i class="icon" aria-hidden="true">close</i>
        </button>
      </div>
    }
  `,
  styles: `
    .strip {
      display: flex;
      align-items: center;
      gap: 12px;
      min-block-size: 52px;
      padding: 8px 16px 8px 24px;
      border-block-end: 1px solid var(--line);
      background: var(--card);
      font-variant-numeric: tabular-nums;
    }
    load-bar {
      flex: 1;
    }
    .failed {
      background: var(--danger-ground);
      color: var(--danger);
    }
    .failed p {
      flex: 1;
      max-block-size: 4lh;
      margin: 0;
      overflow: auto;
      overflow-wrap: anywhere;
    }
    @media (max-width: 719px) {
      .strip {
        padding-inline: 12px;
        font-size: 14px;
      }
      /* The sentence takes the whole line; the button to try again goes below it. */
      .failed {
        flex-wrap: wrap;
      }
      .failed p {
        flex-basis: calc(100% - var(--button) - 12px);
      }
      .failed .button {
        order: 1;
      }
    }
  `,
})
export class UploadStripComponent {
  /**
   * 3 of 12 gives 25 percent. The bar stays even when `done` reaches `count`, until the parent
   * sets undefined. 0 of 0 gives NaN, which the load bar shows as 0%.
   */
  readonly progress = input.required<{ done: number; count: number } | undefined>();
  /**
   * Joined with commas into a single parameter. A long list scrolls within four lines instead of
   * pushing the content down.
   */
  readonly failedNames = input.required<readonly string[]>();
  /** Translation keys. `sendingText` gets the parameters `done` and `count`, `failedText` gets `names`. */
  readonly sendingText = input.required<string>();
  readonly failedText = input.required<string>();
  /**
   * If false, only the button to discard remains.
   */
  readonly mayRetry = input(true);
  /**
   * Carries no names, so the parent must know which files to send again.
   */
  readonly again = output();
  /**
   * The message stays until the parent empties `failedNames`.
   */
  readonly discarded = output();
}
