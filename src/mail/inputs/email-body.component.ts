import { Component, inject, input } from '@angular/core';
import { PlatformService } from '#core/environment/platform.service';
import { prepareMailBody } from '#core/markup/mail-body';
import { MarkupViewerComponent } from '#widgets/editor/markup-viewer.component';

/** Shows the markup of an e-mail, isolated from the app's styles and no wider than its pane. */
@Component({
  selector: 'email-body',
  imports: [MarkupViewerComponent],
  template: `<markup-viewer name="mail-content-container" [html]="emailBody()" [prepare]="prepare" />`,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class EmailBodyComponent {
  readonly emailBody = input<string | null>();
  readonly #isPlatformMobile = inject(PlatformService).isInstalledApp;

  protected readonly prepare = (content: HTMLElement): void => {
    content.id = 'email-body-content';
    prepareMailBody(content, this.#isPlatformMobile);
  };
}
