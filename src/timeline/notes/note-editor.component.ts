/*
 * Lets the user write a note, mention people and link a deal. The state is kept in a `NoteDraft`:
 * new notes share theirs through `NoteDrafts`, so it outlives the component, while a change works
 * on its own draft filled from the stored note. Text may first be typed in a plain field, held in
 * `early`, and `takeOver` moves it into the rich editor. `composeNote` reads whichever of the two
 * has the text and builds the note to be stored.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { plainToHtml } from '#core/markup/escape-html';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { UserEntry } from '#core/user/users.service';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { MEDIUM } from '#core/navigation/modal-sizes';
import type { TimelineItem, TimelineLink } from '../timeline-item';
import type { MentionedUser, TimelineNote } from '../timeline-note';
import { PARENT_GONE, TimelineService } from '../timeline.service';
import { fromEditor, hasWords, linkToDeal, mentionable, mentionedIn, toEditor } from './note-content';
import { isContact, NoteDraft, NoteDrafts } from './note-drafts.service';

/** The editor for notes. With "CREATE" it saves by itself. With "UPDATE" the host saves the result of `composeNote`. */
@Component({
  selector: 'note-editor',
  imports: [RichEditorComponent, TranslatePipe],
  templateUrl: './note-editor.component.html',
  styleUrl: './note-editor.component.css',
  host: {
    class: 'card',
    '(keydown.control.enter)': 'saveByKey($event)',
    '(keydown.meta.enter)': 'saveByKey($event)',
  },
})
export class NoteEditorComponent {
  readonly typeAction = input.required<'CREATE' | 'UPDATE'>();
  readonly parentId = input.required<string>();
  readonly parentType = input.required<string>();
  /** The record's key on this device, which exists before its upload. */
  readonly parentLocalId = input<string>();
  readonly users = input<readonly UserEntry[]>([]);
  /** The note to change. */
  readonly timelineNote = input<TimelineItem<TimelineNote>>();
  /** A deal to which the note is always linked. */
  readonly links = input<TimelineLink>();
  readonly updateTimeline = output();
  readonly parentGone = output();

  readonly #timeline = inject(TimelineService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #drafts = inject(NoteDrafts);
  readonly #life = inject(DestroyRef);
  private readonly editor = viewChild<Pick<RichEditorComponent, 'focus' | 'insert'>>('editor');

  /**
   * For a change, a new `timelineNote` object starts a new draft, without the text typed so far.
   */
  protected readonly draft = computed(() => {
    if (this.typeAction() === 'CREATE')
      return this.#drafts.of(this.parentType(), this.parentId(), this.links()?.link_id, this.parentLocalId());
    const [draft, note] = [new NoteDraft(), this.timelineNote()];
    // Angular refuses to set signals inside a computed. `untracked` allows it, and nothing else
    // can hold the new draft yet.
    untracked(() => {
      draft.text.set(note ? toEditor(note.details) : '');
      // Users already mentioned keep their stored order, and later picks follow: with Bia and Ana
      // stored, a new Caio comes third.
      draft.rememberPicked((note?.details.users_mentioned ?? []).map(({ db_id }) => db_id));
      draft.deal.set(note?.links?.link_id ? note.links : undefined);
    });
    return draft;
  });
  protected readonly deal = computed(() => this.links() ?? this.draft().deal());
  /** Notes in a deal's own history can't be unlinked from the deal. */
  protected readonly disabledRemoveDeal = computed(() => !!this.links() || this.parentType() === 'Deal');
  protected readonly people = computed(() => mentionable(this.users()));

  /** The text of a plain field, which is shown until the user writes, because the editor's library is large. */
  protected readonly early = signal<string | undefined>('');
  protected readonly wanted = signal(false);
  /**
   * Markup without words, such as `<div><br></div>`, counts as text here. `save` therefore tests
   * the composed content with `hasWords`.
   */
  protected readonly hasText = computed(() => !!this.draft().text() || !!this.early()?.trim());

  constructor() {
    // Undefined in `early` means that the rich editor has taken over, while an empty string is an
    // empty plain field. Drafts with text and changes of notes skip the plain field.
    effect(() => {
      if (this.draft().text() || this.typeAction() === 'UPDATE') this.early.set(undefined);
    });
    // Reads both signals, so the focus is set whether the editor or the wish for it comes last.
    effect(() => {
      const editor = this.editor();
      if (this.wanted()) untracked(() => editor?.focus());
    });
  }

  /**
   * The draft's text has precedence over the plain field. `fromEditor` keeps the order of the
   * users it gets, so they are sorted by pick first. Users who were never picked sort to the
   * front, but are dropped if they have no mention.
   */
  composeNote(): TimelineNote {
    const deal = this.deal();
    return {
      parent_id: this.parentId(),
      parent_type: this.parentType(),
      links_timeline: deal ? [deal] : [],
      type: 'note',
      ...fromEditor(this.draft().text() || plainToHtml(this.early() ?? ''), this.draft().inOrderPicked(this.#known())),
    };
  }

  /**
   * Only adds uids. A user whose mention is removed and later put back keeps the earlier place.
   */
  protected rememberPicked(text: string | null): void {
    this.draft().rememberPicked(mentionedIn(text ?? ''));
  }

  protected takeOver(): void {
    // Must be read before `early` is reset, or the typed text would be lost.
    const typed = this.early();
    this.early.set(undefined);
    if (typed) this.editor()?.insert(plainToHtml(typed));
  }

  protected async searchDeal(): Promise<void> {
    // Read before the modal opens, because the inputs may change meanwhile. The deal then still
    // goes to the draft for which it was searched.
    const [draft, contact_id, contact_type] = [this.draft(), this.parentId(), this.parentType()];
    const params = isContact(contact_type) ? { contact_id, contact_type, showAddButton: true } : {};
    const deal = await this.#navigation.openModal('DealSearchComponent', params, MEDIUM);
    if (!deal) return;
    draft.deal.set(linkToDeal(deal));
    // Adding the deal has turned the lead into a contact. Open the contact, where the draft continues.
    const { db_id, code } = deal.contact ?? {};
    // The id must match, so that a deal of somebody else doesn't lead away from this record. The
    // draft is found again because `NoteDrafts` files leads and persons under the same kind.
    if (contact_type === 'lead' && this.typeAction() === 'CREATE' && code && String(db_id) === contact_id)
      await this.#navigation.setRoot('contacts-page', { show: `person-${code}` });
  }

  protected removeDeal(): void {
    this.draft().deal.set(undefined);
  }

  protected saveByKey(event: Event): void {
    if (this.typeAction() !== 'CREATE') return;
    event.preventDefault();
    void this.save();
  }

  protected async save(): Promise<void> {
    // The draft is kept in a constant, so that the one that was sent is cleared and released even
    // if another record is shown by then.
    const [draft, note] = [this.draft(), this.composeNote()];
    // `saving` belongs to the draft, so a second editor of the same record can't send it again
    // meanwhile.
    if (draft.saving() || !hasWords(note.content)) return;
    draft.saving.set(true);
    try {
      await firstValueFrom(this.#timeline.insertNote(note));
      draft.clear();
      // Empties a filled plain field, but leaves undefined alone, which would otherwise bring the
      // plain field back.
      this.early.update((typed) => typed && '');
      // The request may outlast the component, whose outputs can't be used once it is destroyed.
      if (!this.#life.destroyed) this.updateTimeline.emit();
    } catch (key) {
      // The rejected value serves as the message's key. The draft isn't cleared, so the user can
      // try again.
      this.#notices.error(key as string);
      if (key === PARENT_GONE) this.parentGone.emit();
    }
    draft.saving.set(false);
  }

  /** If the list of users couldn't be read, a changed note keeps its mentions. */
  #known(): MentionedUser[] {
    // `fromEditor` keeps only mentions of users it is given. With an empty list, the stored badges
    // would turn into plain names.
    if (!this.users().length) return this.timelineNote()?.details.users_mentioned ?? [];
    // Leaves out invited users, as `mentionable` does.
    return this.users()
      .filter(({ status }) => status !== 'pending')
      .map(({ fullname, uid, nickname }) => ({ name: fullname, db_id: uid, nickname: nickname ?? '' }));
  }
}
