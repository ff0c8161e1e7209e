import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** One term of a lease or contract, with an icon, or a box that is ticked if it applies. The content explains it. */
@Component({
  selector: 'term-line',
  imports: [TranslatePipe],
  template: `
    @if (icon()) {
      <i class="icon" aria-hidden="true">{{ icon() }}</i>
    } @else {
      <i class="icon" role="img" [class.on]="on()" [attr.aria-label]="(on() ? 'yes' : 'no') | translate">{{
        on() ? 'check_box' : 'check_box_outline_blank'
      }}</i>
    }
    <div>
      <span [class.off]="!on()">{{ text() }}</span>
      <div class="more"><ng-content /></div>
    </div>
  `,
  styles: `
    :host {
      display: flex;
      gap: 10px;
      overflow-wrap: anywhere;
    }
    .icon {
      color: var(--ink-quiet);
      font-size: 18px;
      line-height: var(--text-line);
    }
    .on {
      color: var(--good);
    }
    span {
      font-weight: 500;
    }
    .off {
      color: var(--ink-second);
      font-weight: 400;
    }
    .more {
      display: grid;
      justify-items: start;
      color: var(--ink-second);
      font-size: 0.9em;
    }
  `,
})
export class TermLineComponent {
  /** A translated text. */
  readonly text = input.required<string>();
  readonly icon = input('');
  readonly on = input(true);
}
