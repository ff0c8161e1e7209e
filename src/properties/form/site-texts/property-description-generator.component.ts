/*
 * Counts a set of running promises as they settle and shows the count as a bar and as text. The
 * opener passes the promises in, already started, and the screen closes with true once the whole
 * set has settled. Until then mayClose answers false.
 */
import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { LoadBarComponent } from '#widgets/display/load-bar.component';

/** Shows how many texts the AI service has written, and closes after the last one. */
@Component({
  selector: 'property-description-generator',
  imports: [LoadBarComponent, TranslatePipe],
  template: `
    <img src="assets/images/openai.svg" alt="" width="48" height="48" />
    <h2>{{ 'openai_message_popover' | translate }}</h2>
    <load-bar [progress]="(100 * countSendMessages()) / answers().length" />
    <span role="status">{{ countSendMessages() }} / {{ answers().length }}</span>
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      padding: 24px;
      text-align: center;
    }
    img {
      justify-self: center;
    }
    h2 {
      margin: 0;
      font-size: 15px;
    }
  `,
})
export class PropertyDescriptionGeneratorComponent implements OnInit {
  /** They never reject. A failed text is empty. */
  readonly answers = input.required<readonly Promise<string>[]>();
  readonly screen = inject<Screen<true>>(Screen);
  protected readonly countSendMessages = signal(0);

  ngOnInit(): void {
    this.screen.mayClose = () => false;
    // Each answer gets its own continuation, so the count rises in the order of arrival, not of
    // the list. After one of four answers, the bar stands at 100 * 1 / 4 = 25.
    const counted = this.answers().map((answer) =>
      answer.then(() => this.countSendMessages.update((count) => count + 1)),
    );
    void Promise.all(counted).then(() => this.screen.close(true));
  }
}
