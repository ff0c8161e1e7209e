/*
 * Lets the user write a message, attach things and send them to the other member of a room. The
 * text lives in ChatDrafts: typing and prepared messages change the draft of the current room, and
 * an effect copies the draft into the text field. send creates a proposal if one is needed, clears
 * the draft and delivers the message; if delivery fails, the text returns to the draft.
 * Attachments go out without being kept as drafts. send and uploadFile note the room before they
 * wait, so a failed text returns to the right room after a switch.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { FoundContact } from '#contacts/inputs/found-contact.component';
import { PlatformService } from '#core/environment/platform.service';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { CurrentUser, UserProfile } from '#core/user/user-profile';
import type { Property } from '#properties/property';
import { type ChatMessageItem, LONGEST_MESSAGE, newChatMessage, type NewChatMessage } from '../chat-message';
import { ChatService } from '../chat.service';
import { ChatItems } from '../messages/chat-items.service';
import { propertyItem } from '../messages/message-rules';
import { ProposalItemComponent } from '../messages/proposal-item.component';
import { ChatAttachmentComponent } from './chat-attachment.component';
import { ChatDrafts } from './chat-drafts.service';
import { type AttachmentChoice, ChatAttachmentTypeEnum, FILE_KINDS } from './compose-rules';
import { EmojiPickerComponent } from './emoji-picker.component';

/** The text field and buttons for writing messages. Projected content appears before the send button. */
@Component({
  selector: 'chat-compose',
  imports: [ChatAttachmentComponent, EmojiPickerComponent, ProposalItemComponent, TranslatePipe],
  templateUrl: './chat-compose.component.html',
  styleUrl: './chat-compose.component.css',
})
export class ChatComposeComponent {
  /** A prepared message. It replaces the room's draft once. */
  readonly message = input<NewChatMessage>();
  readonly user = input<CurrentUser>();
  readonly userToTalk = input<UserProfile>();
  readonly roomId = input.required<string>();
  /** The other member. Their profile may not have loaded yet. */
  readonly userId = input.required<string>();
  readonly scrollToBottom = output();

  readonly #chat = inject(ChatService);
  readonly #items = inject(ChatItems);
  readonly #drafts = inject(ChatDrafts);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #life = inject(DestroyRef);
  private readonly field = viewChild.required<ElementRef<HTMLTextAreaElement>>('field');
  protected readonly isMobile = inject(PlatformService).name !== 'core';
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  protected readonly draft = computed(() => this.#drafts.of(this.roomId()));
  /**
   * True only while a proposal is being created, when send ignores further taps.
   */
  protected readonly busy = signal(false);
  protected readonly positionCursor = signal(0);
  /**
   * Goes back to closed whenever the room changes.
   */
  protected readonly showEmojiPicker = linkedSignal({ source: this.roomId, computation: () => false });
  protected readonly showAttachments = signal(false);

  constructor() {
    // Only a new message may run this again. Without untracked, the effect would also depend on
    // the draft and the room, and would prepare the same message again after an edit or a change
    // of room.
    effect(() => {
      const message = this.message();
      if (message) untracked(() => this.#prepare(message));
    });
    effect(() => this.#show(this.draft().content));
    afterRenderEffect(() => {
      // Read only so that the effect runs again for another room.
      this.roomId();
      // A new chat has replaced the search for its user, which had the focus.
      if (!this.isMobile && document.activeElement === document.body) this.field().nativeElement.focus();
    });
  }

  /**
   * An undefined choice matches no case, so it just closes the menu.
   */
  attachmentSelected(choice: AttachmentChoice | undefined): void {
    this.showAttachments.set(false);
    switch (choice?.type) {
      case ChatAttachmentTypeEnum.Camera:
        return this.uploadFile(choice.item.file, choice.item.description);
      case ChatAttachmentTypeEnum.Gallery:
        return void this.#shareMultimedia(choice.item);
      case ChatAttachmentTypeEnum.Documents:
        return this.#sendDocument(choice.item);
      case ChatAttachmentTypeEnum.Properties:
        return this.#shareProperty(choice.item);
      case ChatAttachmentTypeEnum.Contacts:
        return void this.#shareContact(choice.item);
    }
  }

  /** Sends the file at once. If that fails, its description is left in the text field. */
  uploadFile(file: File, description = ''): void {
    // Noted now, because the failure may arrive after the user has moved to another room.
    const roomId = this.roomId();
    const message = newChatMessage({ type: FILE_KINDS[file.type] ?? 'document', content: description });
    this.scrollToBottom.emit();
    this.#chat.uploadFile(file, message, roomId, this.userId()).catch(() => {
      this.#notices.error('chat_send_error');
      if (description) this.#giveBack(description, roomId);
    });
  }

  protected write(content: string): void {
    // Spreading the draft keeps a prepared item and its type while the text changes.
    this.#drafts.keep(this.roomId(), { ...this.draft(), content });
  }

  protected proposalRemoved(): void {
    // Starts from a blank message and carries over only the text, which drops the item.
    this.#drafts.keep(this.roomId(), newChatMessage({ content: this.draft().content }));
  }

  protected showAttachmentOptions(): void {
    this.showEmojiPicker.set(false);
    this.showAttachments.update((shown) => !shown);
  }

  protected switchEmojiPicker(): void {
    const field = this.field().nativeElement;
    this.showAttachments.set(false);
    this.showEmojiPicker.update((shown) => !shown);
    this.positionCursor.set(field.selectionEnd);
    if (!this.showEmojiPicker()) field.focus();
  }

  protected setCursor(position: number): void {
    const field = this.field().nativeElement;
    // The effect would write the new text only later, and a position past the end of the old text
    // would be cut to its length. Writing a new value also moves the cursor, so the selection must
    // come second.
    this.#show(this.draft().content);
    field.setSelectionRange(position, position);
    this.positionCursor.set(position);
    // On a phone, the keyboard would cover the emoji.
    if (!this.isMobile) field.focus();
  }

  /** On phones, Enter starts a new line. Only the button sends a prepared message without a text. */
  protected handleSubmit(event: Event): void {
    // While an input method is composing, Enter confirms its suggestion and must not send.
    if (this.isMobile || (event as KeyboardEvent).isComposing) return;
    // Done for a blank text too, so that Enter doesn't add an empty line.
    event.preventDefault();
    event.stopPropagation();
    if (this.draft().content.trim()) void this.send();
  }

  protected async send(): Promise<void> {
    const [roomId, userTo] = [this.roomId(), this.userId()];
    // A fresh object, so that replacing its item below leaves the stored draft alone.
    const message = newChatMessage({ ...this.draft(), status: 'sended', seen: false });
    // A missing text stops only plain messages. A prepared proposal may go out without words.
    if (this.busy() || (message.type === 'text' && !message.content.trim())) return;
    if (message.content.length > LONGEST_MESSAGE) return this.#notices.error('chat_message_too_long');
    this.showEmojiPicker.set(false);
    // With a key, the proposal was already created by an earlier attempt whose message failed.
    if (message.type === 'proposal' && message.item && !message.item.proposal_key) {
      message.item = await this.#createProposal(message.item, message.content);
      // The notice has been shown and the draft is still in place, so the user can try again.
      if (!message.item) return;
    }
    // Cleared before the delivery, so that the user can go on writing and another Enter finds no
    // text to send twice.
    this.#drafts.keep(roomId);
    // Shows the draft of the room that is open now, which may no longer be roomId.
    this.#show(this.draft().content);
    if (!(await this.#deliver(message, roomId, userTo))) this.#giveBack(message.content, roomId, message);
  }

  /** Keeps the text that the user has typed, and ignores the prepared one. */
  #prepare({ type, content, item }: NewChatMessage): void {
    // The text of an earlier prepared message is dropped, but the user's own text wins. With 'Oi'
    // typed and 'Olá' prepared, the draft becomes 'Oi' with the new item.
    const typed = this.draft().item ? '' : this.draft().content.trim();
    this.#drafts.keep(this.roomId(), newChatMessage({ type, content: typed || content || '', ...(item && { item }) }));
  }

  /** Puts an unsent text before what the user has typed since. */
  #giveBack(text: string, roomId: string, message = this.#drafts.of(roomId)): void {
    // A failed 'Oi' and a later 'Tudo bem?' end up on two lines in that order. If nothing was
    // typed since, trim removes the line break. A message passed in also brings back its type and
    // item, with the key of a proposal already created.
    this.#drafts.keep(roomId, { ...message, content: `${text}\n${this.#drafts.of(roomId).content}`.trim() });
  }

  #show(content: string): void {
    const field = this.field().nativeElement;
    // Skips equal text, as after a keystroke, when the field already holds what the draft was
    // given.
    if (field.value !== content) field.value = content;
  }

  /** The typed text becomes the document's description, unless it belongs to a prepared message. */
  #sendDocument(file: File): void {
    const { item, content } = this.draft();
    if (!item) this.#drafts.keep(this.roomId());
    this.uploadFile(file, item ? '' : content);
  }

  async #shareMultimedia(multimedia: File): Promise<void> {
    const confirmed = await this.#navigation.push('ChatMultimediaPage', { multimedia });
    if (confirmed) this.uploadFile(confirmed.file, confirmed.description);
  }

  #shareProperty(property: Property): void {
    const item = propertyItem(property, this.#items.database);
    void this.#deliver(newChatMessage({ type: 'property', content: ' ', item }), this.roomId(), this.userId());
  }

  async #shareContact(contact: FoundContact): Promise<void> {
    // A contact without an id, or with the id '0', is refused before anything is loaded.
    if (!contact.db_id || contact.db_id === '0') return this.#notices.error('contact_not_synchronized');
    const [roomId, userTo] = [this.roomId(), this.userId()];
    const [peer, database] = [this.userToTalk(), this.#items.database];
    // Covers loading the contacts service and making the item. A failed delivery doesn't reach
    // this catch, because #deliver shows its own notice and returns false.
    try {
      const item = await (await this.#items.contacts()).shareContact(contact, peer, database);
      await this.#deliver(newChatMessage({ type: 'contact', content: ' ', item }), roomId, userTo);
    } catch {
      this.#notices.error('chat_error_share_contact');
    }
  }

  async #createProposal(item: ChatMessageItem, text: string): Promise<ChatMessageItem | undefined> {
    // Set before the first await, so that a second tap right after the first already sees it.
    this.busy.set(true);
    // The catch turns a failure into undefined, so busy is reset either way.
    const made = await this.#items.createProposal(item, text).catch(() => void this.#notices.error('proposal_error'));
    this.busy.set(false);
    return made;
  }

  /** Resolves to whether the message was stored. */
  async #deliver(message: NewChatMessage, roomId: string, userTo: string): Promise<boolean> {
    // The component may be gone by now, for example after a slow proposal, and emitting from a
    // destroyed output throws.
    if (!this.#life.destroyed) this.scrollToBottom.emit();
    try {
      await this.#chat.sendMessage(message, roomId, userTo);
      return true;
    } catch {
      this.#notices.error('chat_send_error');
      return false;
    }
  }
}
