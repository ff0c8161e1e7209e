import { CdkConnectedOverlay, type ConnectedPosition } from '@angular/cdk/overlay';
import { Component, computed, input, output } from '@angular/core';

/**
 * The `<suggestion-row>`s below a field, or above it where there is no room; it shows as long as it exists.
 * The focus stays in the field. What is marked `note` stands before the rows, such as "nothing found".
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
        #list
        class="options-wrap"
        [class.empty]="empty()"
        [class.options-wrap-scroll]="low()"
        (mousedown)="$event.preventDefault()"
        (scroll)="list.scrollTop + 3 * list.clientHeight > list.scrollHeight && nearEnd.emit()"
      >
        <ng-content select="[note]" />
        <div role="listbox" [id]="listId()" [attr.aria-label]="label()"><ng-content /></div>
      </div>
    </ng-template>
  `,
  styles: `
    :host {
      display: none;
    }
    .options-wrap {
      inline-size: 100%;
      max-block-size: min(340px, 50dvh);
      padding: 4px;
      overflow: auto;
      overscroll-behavior: contain;
      border-radius: var(--corner-card);
      background: var(--card);
      box-shadow: var(--shadow);
    }
    .options-wrap-scroll {
      max-block-size: min(220px, 50dvh);
    }
  `,
})
export class SuggestionListComponent {
  /** The field's native control, whose `aria-controls` is `listId`. */
  readonly field = input.required<HTMLElement>();
  readonly listId = input.required<string>();
  /** Already in the user's language. */
  readonly label = input.required<string>();
  readonly empty = input(false);
  readonly low = input(false);
  /** Time to draw more rows. */
  readonly nearEnd = output<void>();

  protected readonly box = computed(() => this.field().closest('.field-box') ?? this.field());
  protected readonly positions: ConnectedPosition[] = [
    { originX: 'start', originY: 'bottom', overlayX: 'start', overlayY: 'top' },
    { originX: 'start', originY: 'top', overlayX: 'start', overlayY: 'bottom' },
  ];
}
