import { Component, input, linkedSignal } from '@angular/core';
import { MarkupViewerComponent } from '#widgets/editor/markup-viewer.component';

/**
 * Shows a statement with its own styles, sanitized and isolated from the app. An empty statement keeps the last one on
 * screen.
 */
@Component({
  selector: 'onlending-container',
  imports: [MarkupViewerComponent],
  template: `<markup-viewer name="onlending-content-container" [html]="shown()" [prepare]="nameContent" />`,
  host: { style: 'display: block' },
})
export class OnlendingContainerComponent {
  readonly onlendingBody = input<string>();
  protected readonly nameContent = (content: HTMLElement): void => void (content.id = 'body-content');
  protected readonly shown = linkedSignal<string | undefined, string>({
    source: this.onlendingBody,
    computation: (body, before) => body || (before?.value ?? ''),
  });
}
