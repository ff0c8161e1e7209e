/*
 * Shows either the name of a linked record with a button to remove it, or a prompt to search for
 * one. It holds no state of its own: clicks are only emitted, and the view switches when the
 * parent passes another `linked`. An empty string counts as no link, so a record without a name
 * would show the prompt.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** A linked record, or a button to link one. */
@Component({
  selector: 'analysis-link',
  imports: [TranslatePipe],
  template: `
    <div class="line">
      <i class="icon" aria-hidden="true">{{ icon() }}</i>
      @if (linked(); as name) {
        <button type="button" class="name" (click)="opened.emit()">{{ name }}</button>
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="('remove' | translate) + ' ' + name"
          [disabled]="disabled()"
          (click)="removed.emit()"
        >
          <i class="icon" aria-hidden="true">close</i>
        </button>
      } @else {
        <button type="button" class="text-link" [disabled]="disabled()" (click)="searched.emit()">
          {{ prompt() | translate }}
        </button>
      }
    </div>
  `,
  styleUrl: '../../inputs/blocks.css',
  styles: `
    .line {
      gap: 12px;
    }
    .line > .icon {
      color: var(--ink-quiet);
    }
    .name,
    .text-link {
      flex: 1;
      min-inline-size: 0;
      min-block-size: var(--button);
      font-weight: 550;
      text-align: start;
    }
    .name:hover {
      text-decoration: underline;
    }
    :host(.title-property-owner) .name {
      color: var(--waiting);
    }
  `,
})
export class AnalysisLinkComponent {
  readonly icon = input.required<string>();
  /** The name of the linked record; empty if there is none. */
  readonly linked = input<string | null>();
  /** A translation key. */
  readonly prompt = input.required<string>();
  /**
   * Blocks searching and removing. The name stays clickable, so a linked record can be opened even
   * when the analysis can't be edited.
   */
  readonly disabled = input(false);
  readonly searched = output();
  readonly opened = output();
  /**
   * The name stays visible until the parent clears `linked`.
   */
  readonly removed = output();
}
