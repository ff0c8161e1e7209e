import { Component, inject, input, type OnInit, signal } from '@angular/core';
import { form, pattern, required } from '@angular/forms/signals';
import { Screen } from '#core/navigation/screen';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { CopyButtonComponent } from '../copy-button.component';
import { SECTION_PARTS } from '../form/section-parts';
import { IntegrationsService } from '../integrations.service';
import { fillThirdPartyApp, type ThirdPartyApp } from '../third-party-app';
import { SmallForm } from './small-form';

/** An application with a key of the agency. It closes with true when something was stored or deleted. */
@Component({
  selector: 'third-party-form',
  imports: [CopyButtonComponent, FormFrameComponent, LocalizedDatePipe, SECTION_PARTS],
  templateUrl: './third-party-form.component.html',
  styleUrls: ['../form/section.css', './small-form.css'],
})
export class ThirdPartyFormComponent implements OnInit {
  readonly thirdPartyIntegration = input<ThirdPartyApp>();
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #service = inject(IntegrationsService);
  protected readonly app = signal(fillThirdPartyApp());
  protected readonly fields = form(this.app, ({ name }) => {
    required(name);
    pattern(name, /\S/, { message: 'field_required' });
  });
  protected readonly editing = new SmallForm(this.fields, 'third-party-form');
  /** The key of a new application: this is the only time that anybody sees it. */
  protected readonly newKey = signal('');

  constructor() {
    keepTyped({
      isChanged: () => !this.newKey() && this.editing.isChanged(),
      isSaving: this.editing.working,
      leftWith: () => !!this.newKey() || undefined,
    });
  }

  ngOnInit(): void {
    this.editing.start(fillThirdPartyApp(this.thirdPartyIntegration()));
  }

  protected async save(): Promise<void> {
    const saved = await this.editing.save(
      () => this.#service.saveThirdPartyApp(this.app()),
      'third_party_app_save_error',
    );
    if (saved?.api_key) this.newKey.set(saved.api_key);
    else if (saved) this.screen.close(true);
  }

  protected async deleteThirdPartyApp(): Promise<void> {
    const question = { title: 'remove_integration', message: 'third_party_app_delete_question' };
    if (
      await this.editing.delete(
        question,
        () => this.#service.deleteThirdPartyApp(this.app()),
        'third_party_app_delete_error',
      )
    )
      this.screen.close(true);
  }
}
