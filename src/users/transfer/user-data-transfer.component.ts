/*
 * Moves records between two users of the current database. The loaded users feed `#all`, from
 * which the options for giver and receiver are derived; the validators use those same options, so
 * a uid that isn't offered can't be sent. `send` checks the form, asks for confirmation, starts
 * the migration, reports how many records moved and closes with `true`. An error goes to
 * `attempts` instead, and the screen stays open for another try.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { MigrationService } from '#core/user/migration.service';
import { byName, type UserEntry, UsersService } from '#core/user/users.service';
import { refusalKeys } from '#core/requests/refusals';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';

/**
 * Hands a user's records over to a colleague, for example when the user leaves. Guests and invited users can't receive
 * records.
 */
@Component({
  selector: 'user-data-transfer',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputAutocompleteComponent,
    ReadingNoteComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      saveLabel="transfer_send"
      [title]="'transfer_title' | translate"
      [readOnly]="!users.hasValue()"
      [saving]="showLoading()"
      [faults]="attempts.faults()"
      [failure]="attempts.failure()"
      (save)="send()"
    >
      @if (showLoading() || users.isLoading()) {
        <span toolbar class="spinner" role="status" [attr.aria-label]="'wait' | translate"></span>
      }
      @if (users.hasValue()) {
        <form-section id="user-data-transfer">
          <p class="note">{{ 'transfer_description' | translate }}</p>
          <input-autocomplete
            showAllItemsOnFocus
            arrowDropdown
            [label]="'transfer_from' | translate"
            [dataSource]="givers()"
            [formField]="fields.user_from"
          />
          <input-autocomplete
            showAllItemsOnFocus
            arrowDropdown
            [label]="'transfer_to' | translate"
            [dataSource]="takers()"
            [formField]="fields.user_to"
          />
          <switch-field
            [label]="'migration_type_title' | translate"
            [description]="'migration_type_description' | translate"
            [formField]="fields.migration_type"
          />
        </form-section>
      } @else {
        <reading-note [failure]="users.error() ? 'list_load_error' : ''" (again)="users.reload()" />
      }
    </form-frame>
  `,
  styleUrl: '../../settings/inputs/field-grid.css',
})
export class UserDataTransferComponent {
  readonly #screen = inject(Screen);
  readonly #service = inject(UsersService);
  readonly #migrations = inject(MigrationService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #refusal = refusalKeys();
  /**
   * Read once, when the component is created. A user must be signed in by then, or this line
   * throws.
   */
  readonly #database = getCurrentDatabase(inject(CurrentUserService).user()!.profile);

  protected readonly users = rxResource({
    stream: () => this.#service.getProfileByDatabase(this.#database).pipe(map(byName)),
  });
  /**
   * `value()` throws while the resource is in its error state. The lists derived from here are
   * simply empty until the users have loaded.
   */
  readonly #all = computed(() => (this.users.hasValue() ? this.users.value() : []));
  /**
   * Nobody is left out here: inactive and pending users and guests can all give records away,
   * though they can't receive any.
   */
  protected readonly givers = computed(() => this.#all().map((user) => this.#option(user)));
  protected readonly takers = computed(() =>
    this.#all()
      .filter((user) => this.#mayTake(user))
      .map((user) => this.#option(user)),
  );

  /**
   * Both user fields hold a uid, with an empty string while nothing is chosen. This object is also
   * what the migration receives.
   */
  readonly #transfer = signal({ user_from: '', user_to: '', migration_type: false });
  protected readonly showLoading = signal(false);
  protected readonly fields = form(this.#transfer, ({ user_from, user_to }) => {
    // The pairs hold the signals and not their values, so the validators run again when the users
    // have loaded or changed.
    for (const [path, offered] of [
      [user_from, this.givers],
      [user_to, this.takers],
    ] as const) {
      required(path);
      // With u1 and u2 offered, u3 gives `unknown`. An empty value passes here because `required`
      // already reports it, which avoids two faults for one empty field.
      validate(path, ({ value }) =>
        value() && !offered().some((one) => one.value === value())
          ? { kind: 'unknown', message: 'transfer_choose' }
          : null,
      );
    }
    // The fault appears at the receiver, but `valueOf` also makes it depend on the giver: u1 to u1
    // is refused, and changing either field clears it. Two empty fields aren't reported as the
    // same.
    validate(user_to, ({ value, valueOf }) =>
      value() && value() === valueOf(user_from) ? { kind: 'same', message: 'Users must be different' } : null,
    );
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'user-data-transfer');

  constructor() {
    // Choices made here never count as typed input; only a running transfer is reported.
    keepTyped({ isChanged: () => false, isSaving: this.showLoading });
  }

  protected async send(): Promise<void> {
    if (this.showLoading() || !this.attempts.check()) return;
    // Taken before the dialog opens, so the question, the request and the final notice all speak
    // of the same two users.
    const transfer = this.#transfer();
    // Searches `#all` and not the receivers, as an inactive giver must be found too. `fullname`
    // comes without the mark that `#option` adds.
    const [from, to] = [transfer.user_from, transfer.user_to].map(
      (key) => this.#all().find(({ uid }) => uid === key)?.fullname,
    );
    const question = { title: 'transfer_title', message: 'transfer_question', params: { from, to } };
    // Declining returns before `showLoading` is set, so there is nothing to reset and the form
    // keeps its choices.
    if (!(await this.#dialogs.confirm({ ...question, yes: 'transfer_send', no: 'cancel', danger: true }))) return;
    this.showLoading.set(true);
    try {
      const { moved } = await firstValueFrom(this.#migrations.createMigration(transfer));
      // `moved` holds one number per key: 2 and 3 give 5. The initial 0 matters, because `reduce`
      // without it throws on an empty array.
      const count = Object.values(moved).reduce((sum, one) => sum + one, 0);
      // Moving nothing isn't an error: a count of 0 gets its own text, and the screen closes all
      // the same.
      this.#notices.show(count ? 'transfer_done' : 'transfer_nothing', { params: { count, from, to }, duration: 5000 });
      this.#screen.close(true);
    } catch (error) {
      this.attempts.refuse(this.#refusal(error, 'transfer_error'));
    } finally {
      this.showLoading.set(false);
    }
  }

  #mayTake({ active, status, databases_config = [] }: UserEntry): boolean {
    // Only temporary access to the current database makes a guest. Someone with temporary access
    // elsewhere can still receive records, and a user without any configuration isn't a guest.
    const isGuest = databases_config.some(({ database, temp_access }) => database === this.#database && temp_access);
    return !!active && status !== 'pending' && !isGuest;
  }

  #option({ uid, fullname, active }: UserEntry): AutocompleteOption {
    // The mark tells inactive users apart in the list, as in "Ana (inactive)". It's display text
    // only; the form stores the uid.
    const mark = active ? '' : ` (${this.#texts.getTranslation('inactive').toLowerCase()})`;
    return { value: uid, display_value: fullname + mark };
  }
}
