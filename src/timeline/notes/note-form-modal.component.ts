/*
 * Lets a user write or edit a note and hands the result to `TimelineService`, either as a new note
 * or as changes to the one passed in `timeline`. Both saving and the check for unsaved typing read
 * the editor through `composeNote()`, and `#changes()` compares that with the stored state. The
 * form closes with true once the request succeeds, and stays open with a message if it fails.
 */
import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import type { UserEntry } from '#core/user/users.service';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import type { TimelineItem, TimelineLink } from '../timeline-item';
import type { NoteChanges, TimelineNote } from '../timeline-note';
import { TimelineService } from '../timeline.service';
import { fromEditor, hasWords, toEditor } from './note-content';
import { NoteEditorComponent } from './note-editor.component';

/** Changes a note, or writes a new one from a list of actions. */
@Component({
  selector: 'note-form-modal',
  imports: [FormFrameComponent, NoteEditorComponent, TranslatePipe],
  template: `
    <form-frame
      [title]="(action() === 'PUT' ? 'note_edit' : 'timeline_add_note') | translate"
      [saving]="saving()"
      [failure]="failure()"
      (save)="save()"
    >
      <note-editor
        typeAction="UPDATE"
        [parentId]="entry_id()"
        [parentType]="entry_type()"
        [users]="users()"
        [timelineNote]="timeline()"
        [links]="links()"
      />
    </form-frame>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      --note-height: 180px;
    }
  `,
})
export class NoteFormModalComponent {
  /**
   * Affects only the title. `save()` chooses between update and insert by whether `timeline` is
   * set.
   */
  readonly action = input.required<'POST' | 'PUT'>();
  readonly timeline = input<TimelineItem<TimelineNote>>();
  readonly entry_id = input.required<string>();
  readonly entry_type = input.required<string>();
  readonly users = input<readonly UserEntry[]>([]);
  readonly links = input<TimelineLink>();
  readonly screen = inject<Screen<true>>(Screen);

  readonly #timeline = inject(TimelineService);
  private readonly editor = viewChild.required(NoteEditorComponent);
  protected readonly saving = signal(false);
  protected readonly failure = signal('');
  /** The stored text as the editor returns it without changes. */
  readonly #before = computed(() => {
    const note = this.timeline()?.details;
    // Sending the stored text through the editor's conversion and back keeps differences caused by
    // the conversion alone from counting as edits. Without a stored note, the comparison is with
    // an empty text.
    return note ? fromEditor(toEditor(note), note.users_mentioned ?? []).content : '';
  });

  constructor() {
    // Passed as a function because the required `editor` query can't be read until the view
    // exists.
    keepTyped({ isChanged: () => Object.keys(this.#changes()).length > 0, isSaving: this.saving });
  }

  protected async save(): Promise<void> {
    const [stored, note] = [this.timeline(), this.editor().composeNote()];
    if (!hasWords(note.content)) return this.failure.set('note_empty');
    this.failure.set('');
    this.saving.set(true);
    try {
      await firstValueFrom(
        stored ? this.#timeline.updateNote(stored, this.#changes()) : this.#timeline.insertNote(note),
      );
      this.screen.close(true);
    } catch (key) {
      // The rejected value is shown as the message itself, so the request has to fail with a text,
      // not with an Error object.
      this.failure.set(key as string);
    }
    this.saving.set(false);
  }

  /** Only the edited fields, because a colleague may have changed the others in the meantime. */
  #changes(): NoteChanges {
    const { content, users_mentioned, links_timeline } = this.editor().composeNote();
    // A link passed in through `links` takes precedence over the link of the stored note.
    const deal = this.links() ?? this.timeline()?.links;
    // Spreading false adds nothing, so an unchanged field is absent from the result. If the text
    // was edited but the link_id is 7 both before and after, the result holds just `content` and
    // `users_mentioned`.
    return {
      ...(content !== this.#before() && { content, users_mentioned }),
      ...(links_timeline[0]?.link_id !== deal?.link_id && { links_timeline }),
    };
  }
}
