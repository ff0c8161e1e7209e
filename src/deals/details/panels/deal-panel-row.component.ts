/*
 * Lays out one entry as a wide button with the picture, the name and the projected second line,
 * followed by separate controls. It keeps no state: clicks leave as opened and removed, and the
 * parent decides what they do. Content marked end lies inside the wide button, so a click on it
 * opens the entry, while content marked action lies beside it and doesn't.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * An entry of a deal's panel: a picture, a name, a second line, and a button to remove it.
 *
 *     <deal-panel-row [name]="…"> <profile-image /> second line <span end>…</span> </deal-panel-row>
 */
@Component({
  selector: 'deal-panel-row',
  imports: [TranslatePipe],
  template: `
    <button type="button" class="entry" [disabled]="!canOpen()" (click)="opened.emit()">
      <ng-content select="profile-image" />
      <span class="words">
        <b>{{ name() }}</b>
        <small><ng-content /></small>
      </span>
      <ng-content select="[end]" />
    </button>
    <ng-content select="[action]" />
    @if (canRemove() !== undefined) {
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="('remove' | translate) + ' ' + name()"
        [disabled]="!canRemove()"
        (click)="removed.emit()"
      >
        <i class="icon" aria-hidden="true">remove_circle_outline</i>
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      padding-inline-end: 8px;
      border-block-start: 1px solid var(--line);
    }
    @media (hover: hover) {
      :host:has(.entry:enabled:hover) {
        background: var(--field);
      }
    }
    .entry {
      display: flex;
      flex: 1;
      align-items: center;
      gap: 12px;
      min-inline-size: 0;
      min-block-size: var(--row);
      padding: 8px 8px 8px 18px;
      text-align: start;
      outline-offset: -3px;
    }
    .words {
      display: grid;
      flex: 1;
      min-inline-size: 0;
      overflow-wrap: anywhere;
    }
    b {
      font-weight: 550;
    }
    small {
      color: var(--ink-second);
      font-size: calc(var(--text) - 2px);
      font-variant-numeric: tabular-nums;
      line-height: 18px;
    }
    .icon-button:disabled {
      background: none;
      opacity: 0.4;
    }
    @media (max-width: 719px) {
      .entry {
        padding-inline-start: 16px;
      }
    }
  `,
})
export class DealPanelRowComponent {
  /**
   * Also ends the label of the remove button, so that a screen reader can tell the buttons of
   * several rows apart.
   */
  readonly name = input.required<string>();
  /**
   * If false, the whole wide button is disabled and opened isn't emitted. Removing still depends
   * on canRemove alone.
   */
  readonly canOpen = input(true);
  /** Whether the entry can be removed. If undefined, it has no button for it. */
  readonly canRemove = input<boolean>();
  readonly opened = output();
  /**
   * Only asks for the removal. The row stays until the parent takes it out of its list.
   */
  readonly removed = output();
}
