/*
 * Prepares a message for its template: which kind of view it needs, its text in pieces or with
 * links, its time and its mark. These values are derived from the inputs and follow each new
 * message or search text. An answer to a proposal takes the other direction: updateProposal sends
 * it through ChatItems, then puts the answered copy into the proposal signal. That copy lasts
 * until the message input brings another object.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { linkifyPlain } from '#core/pipes/linkify.pipe';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import type { CurrentUser, UserProfile } from '#core/user/user-profile';
import { whyUnanswered } from '#networks/proposal-refusals';
import type { ChatMessage } from '../chat-message';
import { type ProposalAnswer, ChatItems } from './chat-items.service';
import { ContactMessageItemComponent } from './contact-message-item.component';
import { ContactMessageComponent } from './contact-message.component';
import { FileMessageComponent } from './file-message.component';
import { highlightText } from './message-rules';
import { PropertyMessageComponent } from './property-message.component';
import { ProposalMessageComponent } from './proposal-message.component';
import { ProposalResultComponent } from './proposal-result.component';

/** One message with its text, attachment, time and seen mark. */
@Component({
  selector: 'view-message',
  imports: [
    ContactMessageComponent,
    ContactMessageItemComponent,
    FileMessageComponent,
    NgTemplateOutlet,
    PropertyMessageComponent,
    ProposalMessageComponent,
    ProposalResultComponent,
    SafeHtmlPipe,
    TranslatePipe,
  ],
  host: { '[class.own]': 'message().userFrom === user()?.uid' },
  templateUrl: './view-message.component.html',
  styleUrl: './view-message.component.css',
})
export class ViewMessageComponent {
  readonly message = input.required<ChatMessage>();
  readonly user = input<CurrentUser>();
  readonly userToTalk = input<UserProfile>();
  readonly roomId = input.required<string>();
  readonly searchText = input('');

  readonly #items = inject(ChatItems);
  readonly #dates = inject(Dates);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  /**
   * Not a signal, because it only guards updateProposal and nothing on screen depends on it.
   */
  #answering = false;

  /**
   * Also contains the reader's answer at once, because the message may belong to a page that gets no live updates any
   * more.
   */
  protected readonly proposal = linkedSignal(this.message);
  /**
   * File types are decided first, whether or not there is an item. Other types need an item for
   * their own view, so a 'proposal' without one is shown as 'text'.
   */
  protected readonly kind = computed(() => {
    const { type, item } = this.message();
    if (type === 'image' || type === 'video' || type === 'document') return 'file';
    return item ? type : 'text';
  });
  /**
   * Without a search or a match there is one piece, the trimmed text. A missing content gives one
   * empty piece.
   */
  protected readonly pieces = computed(() => highlightText(this.message().content?.trim() ?? '', this.searchText()));
  /** Marks the matches during a search, and turns addresses into links otherwise. */
  protected readonly linked = computed(() => {
    const [first = '', ...more] = this.pieces();
    // More than one piece means that the search has matches, and '' then leaves the text to the
    // marked pieces. A text without a dot or @ can't hold an address and skips the conversion:
    // 'Casa' gives '', while 'app.test' goes to linkifyPlain. A search without matches still gets
    // links.
    return more.length || !/[.@]/.test(first) ? '' : linkifyPlain(first);
  });
  protected readonly time = computed(() => this.#dates.format(this.message().date, this.#items.dateformatHour));
  /** What the mark says to screen readers. */
  protected readonly mark = computed(() => {
    const { seen, status } = this.message();
    // A message that is still being sent is reported as such before its seen flag counts.
    return status === 'in_progress' ? 'chat_sending' : seen ? 'chat_seen' : 'chat_sent';
  });

  /**
   * Needs a message with an item. Failures end in a notice, so the caller has nothing to catch.
   */
  protected async updateProposal(status: ProposalAnswer): Promise<void> {
    // A second click while the first answer is under way would send another one.
    if (this.#answering) return;
    this.#answering = true;
    const message = this.message();
    const item = message.item!;
    try {
      await this.#dialogs.during(this.#items.updateProposal(status, message, item));
      // Set only after the update has succeeded, so a failed answer leaves the proposal open. The
      // copies keep the input's own message and item unchanged.
      this.proposal.set({ ...message, item: { ...item, status } });
    } catch (error) {
      const reason = whyUnanswered(error, '');
      // With no known reason, the empty key stays '' and isn't translated. The join then leaves a
      // space at the end, which trim removes.
      const told = ['proposal_update_error', reason].map((key) => key && this.#texts.getTranslation(key)).join(' ');
      // A notice that also gives a reason has more to read and gets the longer duration.
      this.#notices.error(told.trim(), { duration: reason ? 6000 : 3000 });
    } finally {
      // Also runs after a failure, so the user can answer again.
      this.#answering = false;
    }
  }
}
