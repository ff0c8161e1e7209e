import { Component, computed, input, output, ViewEncapsulation } from '@angular/core';
import { escapeHtml } from '#core/markup/escape-html';
import { linkifyText } from '#core/markup/linkify-text';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { type NoteText, withBadges } from './note-content';

/** The text of a note, with links and with badges for mentioned users. */
@Component({
  selector: 'note-text',
  imports: [SafeHtmlPipe],
  template: `<div [innerHTML]="markup() | safeHtml"></div>`,
  styles: `
    note-text {
      display: block;
      contain: paint;
      overflow-wrap: anywhere;
      white-space: pre-wrap;
    }
    note-text .user-name-badge {
      padding: 1px 4px;
      border-radius: 4px;
      background: var(--chip);
      color: var(--brand);
      font-weight: 550;
    }
    note-text [data-mention-id] {
      cursor: pointer;
      outline-offset: -2px;
    }
  `,
  // Scoped styles don't apply to the badges, which are inserted as markup.
  encapsulation: ViewEncapsulation.None,
  host: { '(click)': 'choose($event)', '(keydown.enter)': 'choose($event)' },
})
export class NoteTextComponent {
  readonly note = input.required<Partial<NoteText>>();
  /** Whether badges can be tapped. */
  readonly leadsToUsers = input(false);
  /** Emits the nickname of the user whose badge was tapped. */
  readonly userChosen = output<string>();

  protected readonly markup = computed(() =>
    linkifyText(
      withBadges(this.note(), ({ name, nickname }) => {
        const link =
          this.leadsToUsers() && nickname ? ` role="link" tabindex="0" data-mention-id="${escapeHtml(nickname)}"` : '';
        return `<span class="user-name-badge"${link}>@${escapeHtml(name)}</span>`;
      }),
    ),
  );

  protected choose({ target }: Event): void {
    const nickname = (target as HTMLElement).dataset['mentionId'];
    if (nickname) this.userChosen.emit(nickname);
  }
}
