/*
 * Provides two forms, one for videos and one for virtual tours, that check a typed address and add
 * it to a property's links. The abstract base holds the typed text, the validation, the preview
 * and the saving state, and each component supplies a `kind` with its texts, its record fields and
 * its address check. A submit validates, converts the address, saves, starts a sync and closes the
 * screen, in that order. After a failed save the screen stays open with the typed text.
 */
import { Component, computed, Directive, inject, input, signal } from '@angular/core';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import { Screen } from '#core/navigation/screen';
import { SyncService } from '#core/offline/sync.service';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { PropertyMultimedia } from '../../property';
import { PropertiesService } from '../../properties.service';
import { videoAddress, videoPicture, webLink } from './media-links';

interface LinkKind {
  /**
   * Spread into the new record, so it decides in which category the link is stored.
   */
  entry: Pick<PropertyMultimedia, 'category' | 'private'>;
  id: string;
  /** Translation keys. */
  title: string;
  help: string;
  failure: string;
  /** Returns the address to store; empty if the typed one is invalid. */
  address: (typed: string) => string;
}

/** Adds a link to a property's videos or tours, and closes with true after it was saved. */
@Directive()
abstract class LinkForm {
  readonly propertyCode = input.required<string>();
  readonly propertyDbId = input.required<string>();
  readonly propertyId = input<string>();
  readonly propertyMultimidias = input.required<readonly PropertyMultimedia[]>();
  readonly screen = inject<Screen<true>>(Screen);

  readonly #properties = inject(PropertiesService);
  readonly #sync = inject(SyncService);
  readonly #onDevice = inject(PlatformService).isInstalledApp;
  /**
   * Subclass fields are set after the base class has been constructed. Base fields and the
   * constructor may therefore use `kind` only inside functions that run later, as the validator
   * does.
   */
  protected abstract readonly kind: LinkKind;
  /**
   * The form writes the text here, and the preview, the check for unsaved input and the save read
   * it from here.
   */
  readonly #typed = signal({ url: '' });
  /**
   * An empty value is left to `required`, so it doesn't get the address error as well.
   */
  protected readonly form = form(this.#typed, ({ url }) => {
    required(url);
    validate(url, ({ value }) => (value() && !this.kind.address(value()) ? { kind: 'address' } : undefined));
  });
  /**
   * Empty unless a video key is found in the address, so most tour addresses give no picture.
   */
  protected readonly preview = computed(() => videoPicture(this.#typed().url));
  protected readonly saving = signal(false);
  protected readonly failure = signal('');

  constructor() {
    keepTyped({ isChanged: () => !!this.#typed().url, isSaving: this.saving });
  }

  protected async insertMultimedia(): Promise<void> {
    // The first check keeps a second submit from sending the same link twice while a save is
    // running.
    if (this.saving() || !new SaveAttempts(this.form, this.kind.id).check()) return;
    const url = this.kind.address(this.#typed().url);
    const added: PropertyMultimedia = { ...this.kind.entry, url, position: 1, action: 'POST' };
    // The server adds the link to its list. The device's copy needs the whole list.
    const multimidias = this.#onDevice ? [...this.propertyMultimidias(), added] : [added];
    const keys = { _id: this.propertyId(), db_id: this.propertyDbId(), code: this.propertyCode() };
    this.saving.set(true);
    this.failure.set('');
    try {
      // Names the new link alone, even when the device is given the whole list.
      const told = { multimidias: [added] };
      await firstValueFrom(this.#properties.updatePropertyMultimidias(keys, multimidias, told));
      // Runs only after the save has succeeded, since a failed request makes `firstValueFrom`
      // reject and jumps to the catch.
      this.#sync.dataSync();
      this.screen.close(true);
    } catch {
      this.failure.set(this.kind.failure);
    } finally {
      // Also runs after a failure, as otherwise the check at the top would block every further
      // attempt.
      this.saving.set(false);
    }
  }
}

@Component({
  selector: 'property-video-form',
  imports: [FormField, FormFrameComponent, InputFieldComponent, SelectFieldComponent, TranslatePipe],
  templateUrl: './link-form.html',
  styleUrl: './link-form.css',
})
export class PropertyVideoFormComponent extends LinkForm {
  protected readonly kind: LinkKind = {
    entry: { category: 'videos', private: false },
    id: 'gallery-youtube-form',
    title: 'youtube_videos',
    help: 'video_address_help',
    failure: 'video_error',
    address: videoAddress,
  };
}

@Component({
  selector: 'gallery-virtual-tour',
  imports: [FormField, FormFrameComponent, InputFieldComponent, SelectFieldComponent, TranslatePipe],
  templateUrl: './link-form.html',
  styleUrl: './link-form.css',
})
export class GalleryVirtualTourComponent extends LinkForm {
  protected readonly kind: LinkKind = {
    entry: { category: 'virtual_tour' },
    id: 'gallery-virtual-tour-form',
    title: 'virtual_tour',
    help: 'virtual_tour_address_help',
    failure: 'virtual_tour_error',
    // `webLink` returns undefined for text such as "tour", which becomes the empty string that the
    // validator treats as invalid.
    address: (typed) => webLink(typed)?.href ?? '',
  };
}
