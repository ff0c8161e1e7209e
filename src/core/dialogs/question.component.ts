import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { DialogText } from './dialogs.service';

@Component({
  selector: 'app-question',
  imports: [TranslatePipe],
  template: `
    <h2>{{ text().title | translate: text().params }}</h2>
    @if (text().message; as message) {
      <p>{{ message | translate: text().params }}</p>
    }
    <div class="buttons">
      @if (text().no; as no) {
        <button type="button" class="button" (click)="screen.close(false)">{{ no | translate }}</button>
      }
      <button type="button" class="button main" [class.danger]="text().danger" (click)="screen.close(true)">
        {{ text().yes ?? 'ok' | translate }}
      </button>
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: 24px;
    }
    h2 {
      font-size: 17px;
      line-height: 24px;
      margin: 0;
    }
    p {
      color: var(--ink-second);
      margin: 8px 0 0;
    }
    .buttons {
      display: flex;
      gap: 8px;
      justify-content: flex-end;
      margin-top: 24px;
    }
  `,
})
export class QuestionComponent {
  readonly text = input.required<DialogText>();
  readonly screen = inject<Screen<boolean>>(Screen);
}
