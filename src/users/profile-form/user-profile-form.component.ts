/*
 * Edits a profile in a draft and sends the changed fields. The profile becomes `#original`, the
 * draft starts as its copy, and the form fields write into the draft, so comparing the two tells
 * what to save. Submitting runs in a fixed order: ask whether nickname and email are free,
 * validate, upload a new photo, save. Refusals from the server return to the field they concern,
 * or to the form as a whole.
 */
import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { disabled, type FieldTree, form, FormField, pattern, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { PhoneFormComponent } from '#contacts/inputs/phone-form.component';
import { SocialNetworkInputComponent } from '#contacts/inputs/social-network-input.component';
import { TranslateUtils } from '#core/language/translate-utils';
import { UserSettingsService } from '#core/language/user-settings.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { getRegionalSettings } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { accountRefusals } from '#core/user/server-refusals';
import type { UserProfile } from '#core/user/user-profile';
import { isEmail } from '#core/validation/validation-rules';
import { AddressFieldsComponent } from '#settings/inputs/address-fields.component';
import { listsAreValid } from '#settings/inputs/lists-are-valid';
import { refusalKeys } from '#core/requests/refusals';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { ImagePickerComponent } from '#widgets/pictures/image-picker.component';
import { UserProfilesService } from '../user-profiles.service';
import { FreeCheck } from './free-check';
import { profileChanges, type ProfileDraft, toDraft } from './profile-draft';
import { UserRegionalSettingsComponent } from './user-regional-settings.component';

/**
 * Shared by `SaveAttempts` and `listsAreValid`, so both work on the same form.
 */
const FORM = 'user-profile-form';
const FUNCTIONS = ['broker', 'sales_manager', 'rentals_manager', 'director', 'assistant', 'finances'] as const;

/** The field and the text for each refusal of the server. */
const REFUSALS = {
  nicknameTaken: ['nickname', 'user_nickname_exists'],
  accountExists: ['email', 'email_already_exists'],
  wrongPassword: ['password', 'profile_password_wrong'],
  weakPassword: ['newPassword', 'password_too_short'],
} as const;

/** Edits a profile. Only users themselves can change their password. */
@Component({
  selector: 'user-profile-form',
  imports: [
    AddressFieldsComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    ImagePickerComponent,
    InputAutocompleteComponent,
    DayFieldComponent,
    InputFieldComponent,
    InputTextareaComponent,
    PhoneFormComponent,
    SocialNetworkInputComponent,
    TranslatePipe,
    UserRegionalSettingsComponent,
  ],
  templateUrl: './user-profile-form.component.html',
  styleUrl: '../../settings/inputs/field-grid.css',
})
export class UserProfileFormComponent {
  readonly userProfile = input.required<UserProfile>();
  readonly saved = output<UserProfile>();

  readonly #directory = inject(CurrentUserService);
  readonly #profiles = inject(UserProfilesService);
  readonly #device = inject(UserSettingsService);
  readonly #texts = inject(TranslateUtils);
  readonly #refusal = refusalKeys();
  readonly #agency = this.#directory.agencyParameters;

  /**
   * Decides the starting language and whether the email can be locked.
   */
  protected readonly isOwn = computed(() => this.userProfile().uid === this.#directory.authUser?.uid);
  /** The user signs in to all agencies with this address, so an administrator of one agency can't change it. */
  protected readonly emailLocked = computed(() => {
    const { uid, databases } = this.userProfile();
    return !this.isOwn() && (databases.length > 1 || uid === this.#agency?.namespace_administrator);
  });
  protected readonly realStateCountry = this.#agency?.real_estate_data?.regional_settings?.country ?? '';
  /**
   * The translated text is both value and label, so the profile stores the text itself and not the
   * key.
   */
  protected readonly functionList = FUNCTIONS.map((key) => {
    const value = this.#texts.getTranslation(`profile_function_${key}`);
    return { value, display_value: value };
  });

  /**
   * The state that edits are compared with. It must be built by the same `toDraft` as the draft,
   * or untouched fields would look edited.
   */
  readonly #original = computed(() => {
    const device = { language: this.#device.getLanguage(), local: this.#device.getLocal() };
    // For a colleague, start from the agency's language. With this device's language, saving a time zone would change
    // theirs.
    const language = (!this.isOwn() && this.#agency?.real_estate_data?.regional_settings?.language) || undefined;
    // Used if the profile has no regional settings of its own. An agency language 'pt' gives 'pt'
    // for both `language` and `local`.
    const usual = language ? { language, local: language } : device;
    return toDraft(this.userProfile(), getRegionalSettings(this.userProfile()) ?? usual);
  });
  /**
   * Can be written like a signal, but starts over whenever `#original` yields a new object. A new
   * profile from the parent therefore discards the edits.
   */
  protected readonly draft = linkedSignal(this.#original);
  /**
   * Locks against a second submit and also tells `keepTyped` that a save is running.
   */
  protected readonly showLoading = signal(false);
  protected readonly nicknames = new FreeCheck((nickname) => this.#directory.getByNickname(nickname), {
    taken: 'user_nickname_exists',
    unknown: 'user_nickname_invalid',
  });
  /**
   * Looks the address up in lower case, while the answer is kept under the text as typed, which is
   * what `errorOf` is asked with. No text for a failed request is given here, unlike for
   * nicknames, so such a failure doesn't block saving.
   */
  protected readonly emails = new FreeCheck((email) => this.#directory.getProfileByEmail(email.toLowerCase()), {
    taken: 'email_already_exists',
  });

  /**
   * The rules run on the draft. Those for nickname and email also read the stored answers of the
   * two checks, so an error appears when an answer arrives, without further typing.
   */
  protected readonly fields = form(this.draft, (draft) => {
    const { firstname, nickname, email } = draft;
    required(firstname);
    // Needed beside `required`, which accepts a value made of blanks.
    pattern(firstname, /\S/, { message: 'field_required' });
    // An existing nickname can't be emptied, but a profile that never had one may stay without. In
    // the other cases the answer of the last check for this value counts.
    validate(nickname, ({ value }) =>
      value().trim() || !this.#original().nickname
        ? this.nicknames.errorOf(value())
        : { kind: 'required', message: 'user_nickname_invalid' },
    );
    required(email, { message: 'email_invalid' });
    disabled(email, () => this.emailLocked());
    validate(email, ({ value }) => this.emails.errorOf(value()));
    // The current password is asked for just when a new one has been typed.
    required(draft.password, { when: () => !!this.draft().newPassword });
  });
  protected readonly attempts = new SaveAttempts(this.fields, FORM);

  constructor() {
    // The new password is tested separately, because `profileChanges` leaves passwords out. A
    // current password alone doesn't count as a change.
    const isChanged = (): boolean =>
      !!this.draft().newPassword || Object.keys(profileChanges(this.draft(), this.#original())).length > 0;
    keepTyped({ isChanged, isSaving: this.showLoading });
  }

  /**
   * Merges into the latest draft, so fields not named in `changes` keep their values.
   */
  protected change(changes: Partial<ProfileDraft>): void {
    this.draft.update((draft) => ({ ...draft, ...changes }));
  }

  protected checkNickname(): Promise<void> {
    return this.nicknames.check(this.draft().nickname, {
      uid: this.userProfile().uid,
      value: this.#original().nickname,
    });
  }

  /**
   * A malformed address isn't looked up. One's own address in other capitals is, but the profile
   * found has the same uid, so it counts as free.
   */
  protected async checkEmailAlreadyExists(): Promise<void> {
    if (!isEmail(this.draft().email.trim())) return;
    await this.emails.check(this.draft().email, { uid: this.userProfile().uid, value: this.#original().email });
  }

  /**
   * The lock is set before the first `await`, so a second click finds it in place.
   */
  protected async onSubmit(): Promise<void> {
    if (this.showLoading()) return;
    this.showLoading.set(true);
    // These answers must be in before the validation below, which reads them. Both requests run at
    // the same time, and a failed one is turned into an answer, so it doesn't end the submit.
    await Promise.all([this.checkNickname(), this.checkEmailAlreadyExists()]);
    // Each step runs if the one before it passed. The photo is uploaded after validation, so a
    // form with errors uploads nothing, and before saving, which needs its address.
    if (this.attempts.check() && (await listsAreValid(FORM)) && (await this.#setPhotoProfile())) await this.#save();
    this.showLoading.set(false);
  }

  /** Uploads a new photo and puts its address into the form. */
  async #setPhotoProfile(): Promise<boolean> {
    const photo = this.draft().profile_image_url;
    // Anything but a data URL is no new photo and needs no upload. This covers an empty value too.
    if (!photo.startsWith('data:')) return true;
    try {
      const upload = this.#directory.uploadProfileImage(photo, 'base64', this.userProfile().uid);
      // The draft now holds an address, so if the save fails, the next attempt skips the upload.
      this.change({ profile_image_url: await firstValueFrom(upload) });
      return true;
    } catch {
      // Returning false stops the submit before the save, and the draft keeps the photo for
      // another attempt.
      this.attempts.refuse('profile_photo_error');
      return false;
    }
  }

  async #save(): Promise<void> {
    const { password, newPassword } = this.draft();
    // Compared after the upload, so the new photo's address is among the changes. With just a new
    // password this is an empty object, and the save still runs.
    const changes = profileChanges(this.draft(), this.#original());
    try {
      // Sent as a pair or not at all. A current password typed without a new one is ignored.
      const userPassword = password && newPassword ? { password, newPassword } : undefined;
      this.saved.emit(await firstValueFrom(this.#profiles.save(this.userProfile().uid, changes, userPassword)));
    } catch (error) {
      const { message } = RequestError.from(error);
      // The fallback to an empty array leaves both names undefined if no refusal matches. A match
      // for `wrongPassword` gives 'password' and 'profile_password_wrong', so the text appears at
      // that field.
      const [field, key] = findRefusal(message, accountRefusals, REFUSALS, { exact: true }) ?? [];
      if (field && key) this.attempts.refuse(key, this.fields[field] as FieldTree<unknown>);
      else this.attempts.refuse(this.#refusal(error, 'profile_save_error'));
    }
  }
}
