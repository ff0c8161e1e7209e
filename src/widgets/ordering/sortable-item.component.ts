import { CdkDrag, CdkDragHandle } from '@angular/cdk/drag-drop';
import { Component, type ElementRef, inject, input, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** An entry of a `<sortable-list>`. Only its handle drags it, so that users can scroll by touch and edit its fields. */
@Component({
  selector: 'sortable-item',
  imports: [CdkDragHandle, TranslatePipe],
  // A `fixed` entry has no handle, but moves when others do.
  hostDirectives: [{ directive: CdkDrag, inputs: ['cdkDragDisabled: fixed'] }],
  template: `
    <button
      #handle
      type="button"
      class="icon-button"
      cdkDragHandle
      [attr.aria-label]="'order_move' | translate: { name: name() }"
      [title]="'order_keys' | translate"
    >
      <i class="icon" aria-hidden="true">{{ icon() }}</i>
    </button>
    <ng-content />
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      align-items: center;
      gap: 8px;
      min-block-size: 48px;
      padding: 4px 12px 4px 4px;
      border: 1px solid var(--line);
      border-radius: var(--corner);
      background: var(--card);
    }
    button {
      cursor: grab;
      outline-offset: -2px;
    }
    :host(.cdk-drag-preview) {
      box-shadow: var(--shadow);
    }
    :host(.cdk-drag-placeholder) {
      opacity: 0.35;
    }
    :host-context(.cdk-drop-list-dragging):not(.cdk-drag-placeholder, .cdk-drag-preview) {
      transition: transform 160ms ease-out;
    }
    :host(.cdk-drag-disabled) {
      padding-inline-start: 12px;
    }
    :host(.cdk-drag-disabled) button {
      display: none;
    }
    :host-context(sortable-list.tiles) {
      display: block;
      padding: 0;
      overflow: hidden;
    }
    :host-context(sortable-list.tiles) button {
      position: absolute;
      z-index: 1;
      inset: 4px auto auto 4px;
      background: var(--card);
    }
  `,
  host: { role: 'listitem' },
})
export class SortableItemComponent {
  /** The name for screen readers, in the user's language. */
  readonly name = input.required<string>();
  /** The icon of the handle. */
  readonly icon = input('drag_indicator');
  readonly handle = viewChild.required<ElementRef<HTMLElement>>('handle');

  constructor() {
    // Put the dragged copy beside the other items, so that the parent's styles apply to it.
    inject(CdkDrag).previewContainer = 'parent';
  }
}
