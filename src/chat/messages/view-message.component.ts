import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import type { ChatMessage } from '../chat-message';
import { FileMessageComponent } from './file-message.component';
import { ItemMessageComponent } from './item-message.component';
import { highlightText } from './message-rules';

/** One message: what it carries, its words as plain text, its time and whether it was seen. */
@Component({
  selector: 'view-message',
  imports: [FileMessageComponent, ItemMessageComponent, LocalizedDatePipe, TranslatePipe],
  host: { '[class.own]': 'own()' },
  template: `
    @let one = message();
    @if (isFile()) {
      <file-message [message]="one" [own]="own()" />
    } @else if (one.item) {
      <item-message [message]="one" [item]="one.item" [own]="own()" />
    }
    @if (pieces().length) {
      <p>
        @for (piece of pieces(); track $index) {
          <span [class.highlight-text]="$odd" [textContent]="piece"></span>
        }
      </p>
    }
    <footer>
      <time>{{ one.date | localizedDate: 'HH:mm' }}</time>
      @if (own() && one.status !== 'error') {
        <i
          class="icon"
          role="img"
          [class.message-seen]="one.seen"
          [attr.aria-label]="(one.seen ? 'chat_seen' : 'chat_sent') | translate"
          >done_all</i
        >
      }
    </footer>
  `,
  styles: `
    :host {
      display: grid;
      align-self: start;
      gap: 2px;
      max-inline-size: min(85%, 520px);
      padding: 8px 12px 4px;
      border: 1px solid var(--line);
      border-radius: var(--corner-card);
      background: var(--card);
    }
    :host(.own) {
      align-self: end;
      background: var(--chip);
    }
    p {
      margin: 0;
      overflow-wrap: anywhere;
      white-space: pre-wrap;
    }
    footer {
      display: flex;
      align-items: center;
      justify-content: end;
      gap: 4px;
      color: var(--ink-second);
      font-size: 11px;
      line-height: 16px;
    }
    .icon {
      color: var(--brand-third);
      font-size: 16px;
    }
    .message-seen {
      color: var(--good);
    }
    .highlight-text {
      background: var(--waiting-ground);
      box-shadow: 0 1px var(--waiting);
    }
    .highlight-text.highlight-select {
      background: var(--waiting);
      color: var(--on-brand);
    }
  `,
})
export class ViewMessageComponent {
  readonly message = input.required<ChatMessage>();
  readonly own = input(false);
  readonly searchText = input('');

  protected readonly isFile = computed(() => ['image', 'video', 'document'].includes(this.message().type));
  protected readonly pieces = computed(() =>
    this.message().content?.trim() ? highlightText(this.message().content, this.searchText()) : [],
  );
}
