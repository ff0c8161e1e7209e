import {
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { PlatformService } from '#core/environment/platform.service';
import { NoticeService } from '#core/notices/notice.service';
import type { UserProfile } from '#core/user/user-profile';
import { ProposalService } from '#networks/proposal.service';
import type { Property } from '#properties/property';
import { type ChatMessageItem, newChatMessage, type NewChatMessage } from '../chat-message';
import { ChatService } from '../chat.service';
import { cardOf, ChatItems } from '../messages/chat-items.service';
import { getProposalMemberType } from '../messages/message-rules';
import { ProposalItemComponent } from '../messages/proposal-item.component';
import { ChatAttachmentComponent } from './chat-attachment.component';
import { FILE_KINDS, type FileToSend } from './compose-rules';
import { EmojiPickerComponent } from './emoji-picker.component';

const EMPTY = newChatMessage();

/** Where a message is written. A draft belongs to its room, and waits there while another one is open. */
@Component({
  selector: 'chat-compose',
  imports: [ChatAttachmentComponent, EmojiPickerComponent, ProposalItemComponent, TranslatePipe],
  template: `
    @if (draft().item; as item) {
      <proposal-item
        [messageItem]="item"
        [enableRemoveProposal]="true"
        [resultProposalTitle]="draft().type === 'contactRequest' ? 'contact_request' : 'proposal_request'"
        (proposalRemoved)="proposalRemoved()"
      />
    }
    @if (showEmojiPicker()) {
      <chat-emoji-picker (chosen)="insert($event)" />
    }
    <div class="bar">
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'chat_emoji' | translate"
        [attr.aria-expanded]="showEmojiPicker()"
        (click)="showEmojiPicker.set(!showEmojiPicker())"
      >
        <i class="icon" aria-hidden="true">{{ showEmojiPicker() ? 'keyboard' : 'mood' }}</i>
      </button>
      <textarea
        #field
        rows="1"
        [attr.aria-label]="'chat_write' | translate"
        [placeholder]="'chat_write' | translate"
        [readOnly]="busy()"
        (input)="write(field.value)"
        (keydown.enter)="handleSubmit($event)"
      ></textarea>
      <button
        type="button"
        class="icon-button attach"
        [attr.aria-label]="'chat_attach' | translate"
        [attr.aria-expanded]="showAttachments()"
        (click)="showAttachments.set(!showAttachments())"
      >
        <i class="icon" aria-hidden="true">attach_file</i>
      </button>
      <chat-attachment
        [class.shown]="showAttachments()"
        (click)="showAttachments.set(false)"
        (file)="uploadFile($event)"
        (contact)="shareContact($event)"
        (property)="shareProperty($event)"
      />
      <button
        type="button"
        class="icon-button send"
        [attr.aria-label]="'send' | translate"
        [disabled]="busy()"
        (click)="send()"
      >
        <i class="icon" aria-hidden="true">send</i>
      </button>
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
      padding: 8px;
      border-block-start: 1px solid var(--line);
      background: var(--card);
    }
    .bar {
      position: relative;
      display: flex;
      align-items: end;
      gap: 4px;
    }
    textarea {
      flex: 1;
      min-inline-size: 0;
      min-block-size: var(--button);
      max-block-size: 140px;
      padding: 8px 12px;
      border: 0;
      border-radius: var(--corner);
      background: var(--field);
      color: inherit;
      font: inherit;
      resize: none;
      field-sizing: content;
    }
    .send,
    .send:hover {
      background: var(--brand);
      color: var(--on-brand);
    }
    chat-attachment {
      display: flex;
    }
    @media (min-width: 1024px) {
      .attach {
        display: none;
      }
    }
    @media (max-width: 1023.98px) {
      chat-attachment {
        position: absolute;
        inset: auto 0 calc(100% + 16px) auto;
        padding: 4px;
        border-radius: var(--corner-card);
        background: var(--card);
        box-shadow: var(--shadow);
      }
      chat-attachment:not(.shown) {
        display: none;
      }
    }
  `,
})
export class ChatComposeComponent {
  /** A message that the room was opened with. */
  readonly message = input<NewChatMessage>();
  readonly roomId = input.required<string>();
  readonly userId = input.required<string>();
  readonly userToTalk = input<UserProfile>();
  readonly scrollToBottom = output();

  readonly #chat = inject(ChatService);
  readonly #items = inject(ChatItems);
  readonly #proposals = inject(ProposalService);
  readonly #notices = inject(NoticeService);
  readonly #onDesktop = inject(PlatformService).name === 'core';
  private readonly field = viewChild.required<ElementRef<HTMLTextAreaElement>>('field');
  readonly #drafts = signal<Partial<Record<string, NewChatMessage>>>({});
  protected readonly draft = computed(() => this.#drafts()[this.roomId()] ?? EMPTY);
  protected readonly busy = signal(false);
  protected readonly showEmojiPicker = signal(false);
  protected readonly showAttachments = signal(false);

  constructor() {
    effect(() => {
      const message = this.message();
      if (message) untracked(() => this.#keep(newChatMessage(message)));
    });
    effect(() => {
      const [field, { content }] = [this.field().nativeElement, this.draft()];
      if (field.value !== content) field.value = content;
    });
  }

  protected write(content: string): void {
    this.#keep({ ...this.draft(), content });
  }

  protected insert(emoji: string): void {
    const field = this.field().nativeElement;
    field.setRangeText(emoji, field.selectionStart, field.selectionEnd, 'end');
    this.write(field.value);
    if (this.#onDesktop) field.focus();
  }

  protected proposalRemoved(): void {
    this.#keep(newChatMessage({ content: this.draft().content }));
  }

  /** On a phone Enter begins a new line. */
  protected handleSubmit(event: Event): void {
    if (!this.#onDesktop || (event as KeyboardEvent).isComposing) return;
    event.preventDefault();
    void this.send();
  }

  protected async send(): Promise<void> {
    const [roomId, userId] = [this.roomId(), this.userId()];
    let message: NewChatMessage = { ...this.draft(), status: 'sended', seen: false };
    if (this.busy() || (message.type === 'text' && !message.content.trim())) return;
    this.showEmojiPicker.set(false);
    if (message.type === 'proposal' && message.item && !message.item.proposal_key) {
      const item = await this.#createProposal(message.item, message.content);
      if (!item) return;
      message = { ...message, item };
    }
    this.#keep(EMPTY, roomId);
    if (await this.#deliver(this.#chat.sendMessage(message, roomId, userId))) return;
    this.#keep({ ...message, content: `${message.content}\n${this.#drafts()[roomId]?.content ?? ''}`.trim() }, roomId);
  }

  protected uploadFile({ file, description }: FileToSend): void {
    const message = newChatMessage({ type: FILE_KINDS[file.type] ?? 'document', content: description });
    void this.#deliver(this.#chat.uploadFile(file, message, this.roomId(), this.userId()));
  }

  protected shareProperty(property: Property): void {
    const item: ChatMessageItem = {
      ...cardOf(property),
      type: 'property',
      itemId: String(property.db_id),
      itemCode: String(property.code),
      network_group_database: property.database || this.#items.database,
    };
    void this.#deliver(
      this.#chat.sendMessage(newChatMessage({ type: 'property', content: ' ', item }), this.roomId(), this.userId()),
    );
  }

  protected async shareContact({ db_id, code = '', type }: FoundContact): Promise<void> {
    if (type === 'user') return;
    if (!db_id) return this.#notices.error('contact_not_synchronized');
    const [roomId, userId, database] = [this.roomId(), this.userId(), this.#items.database];
    const isColleague = this.userToTalk()?.databases?.includes(database);
    try {
      const contact = await this.#items.readContact(code, db_id, type);
      if (isColleague) await this.#items.shareWith(contact, userId);
      const item: ChatMessageItem = {
        type,
        itemId: db_id,
        itemCode: String(contact.code),
        title: contact.name,
        profile_image_url: contact.profile_image_url ?? '',
        member_database: database,
        object: JSON.stringify(contact),
        added: false,
      };
      await this.#deliver(
        this.#chat.sendMessage(newChatMessage({ type: 'contact', content: ' ', item }), roomId, userId),
      );
    } catch {
      this.#notices.error('chat_error_share_contact');
    }
  }

  async #createProposal(item: ChatMessageItem, text: string): Promise<ChatMessageItem | undefined> {
    this.busy.set(true);
    try {
      const made = this.#proposals.createProposal(
        item.itemId || item.itemCode,
        item.network_group_database ?? '',
        getProposalMemberType(item),
        text,
      );
      return {
        ...item,
        status: 'pending',
        member_database: this.#items.database,
        proposal_key: (await firstValueFrom(made)).db_key,
      };
    } catch {
      this.#notices.error('proposal_error');
      return undefined;
    } finally {
      this.busy.set(false);
    }
  }

  async #deliver(sending: Promise<unknown>): Promise<boolean> {
    this.scrollToBottom.emit();
    try {
      await sending;
      return true;
    } catch {
      this.#notices.error('chat_send_error');
      return false;
    }
  }

  #keep(draft: NewChatMessage, roomId = this.roomId()): void {
    this.#drafts.update((drafts) => ({ ...drafts, [roomId]: draft }));
  }
}
