/*
 * Asks for a name and creates a tag with it. Submitting trims the name, sends it, and closes the
 * screen with true, by which the opener knows that its list is out of date. Cancelling closes
 * without a result. After a failure a notice appears and the form stays open with the name still
 * in it.
 */
import { Component, inject, signal } from '@angular/core';
import { form, FormField, submit } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import type { RequestError } from '#core/requests/request-error';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { ContactTagsService } from '../../contact-tags.service';

/** Creates a tag for the whole agency, and closes with true. */
@Component({
  selector: 'tag-form',
  imports: [FormField, InputFieldComponent, TranslatePipe],
  template: `
    <h2>{{ 'add_tags' | translate }}</h2>
    <form novalidate (submit)="create($event)">
      <input-field controlName="name" [placeholder]="'name' | translate" [formField]="form.name" />
      <div class="buttons">
        <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
        <button type="submit" class="button main" [disabled]="form().submitting()">{{ 'create' | translate }}</button>
      </div>
    </form>
  `,
  styles: `
    :host {
      display: block;
      padding: 24px;
    }
    h2 {
      margin: 0 0 16px;
      font-size: 17px;
      line-height: 24px;
    }
    .buttons {
      display: flex;
      justify-content: flex-end;
      gap: 8px;
      margin-block-start: 24px;
    }
  `,
})
export class TagFormComponent {
  readonly #tags = inject(ContactTagsService);
  readonly #notices = inject(NoticeService);
  readonly screen = inject<Screen<boolean>>(Screen);
  protected readonly form = form(signal({ name: '' }));

  protected create(event: Event): void {
    // Otherwise the browser would submit the form itself and reload the page.
    event.preventDefault();
    // While the action runs, `submit` keeps `submitting` true, which disables the button and so
    // prevents a second request by another click.
    void submit(this.form, async () => {
      const name = this.form.name().value().trim();
      // A name of spaces only is empty after trimming: nothing is sent and the form stays open.
      if (!name) return undefined;
      try {
        await firstValueFrom(this.#tags.createTag({ name, default: false }));
        this.screen.close(true);
        return undefined;
      } catch (error) {
        // Status 403 is taken to mean that the name is in use; other failures get the general
        // message.
        this.#notices.error((error as RequestError).status === 403 ? 'tag_already_exists' : 'tags_created_error');
        return undefined;
      }
    });
  }
}
