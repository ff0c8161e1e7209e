/*
 * Requests texts for a property from the AI service, either the missing automatic ones together or
 * a single one on demand. Both ways go through #write, which turns a failure into a notice and an
 * empty string, so callers test for emptiness instead of catching errors. The integrations are
 * read on construction and again after their form was saved; that signal decides which texts are
 * wanted and which template applies.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { firstValueFrom, timeout } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import type { Integrations } from '#integrations/integration';
import { IntegrationTypeEnum } from '#integrations/integration-kinds';
import { IntegrationsService } from '#integrations/integrations.service';
import { pickFromGroup } from '#mail/text-template';
import { PropertiesService } from '../../properties.service';
import type { Property } from '../../property';
import { propertyRefusals } from '../../server-refusals';
import {
  aiFields,
  type AiOption,
  fitAnswer,
  isAiWrittenField,
  templateOf,
  withSiteDescription,
  type WrittenTexts,
} from './ai-written';
import { PropertyDescriptionGeneratorComponent } from './property-description-generator.component';

/** The save goes on without texts that take longer. */
const PATIENCE = 60_000;
/** The integrations before they have been read, and offline. */
const UNREAD: Integrations = {};

/** Requests a property's texts from the agency's AI service. Each screen has its own instance. */
@Injectable()
export class AiTexts {
  readonly #properties = inject(PropertiesService);
  readonly #integrationsService = inject(IntegrationsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  /**
   * Starts as the UNREAD object itself, which writeOne compares by identity to tell "not read"
   * from "read, but inactive".
   */
  readonly #integrations = signal(UNREAD);
  readonly integrations = this.#integrations.asReadonly();
  /**
   * The strict comparison keeps the offer hidden while the integrations are unread or have no
   * openai entry, since active is then undefined.
   */
  readonly mayEnable = computed(() => this.integrations().openai?.active === false);

  constructor() {
    this.#getIntegrationChatGPT();
  }

  /** Writes the missing texts that the agency has set to be automatic. Leaves out those that failed. */
  async writeMissing(property: Property): Promise<WrittenTexts> {
    const options = aiFields
      .filter((field) => isAiWrittenField(field, this.integrations(), property))
      .map((name): AiOption => ({ name, template_id: templateOf(name, this.integrations()) }));
    if (!options.length) return {};
    // The requests start here and run side by side; the modal gets the pending promises, not their
    // results.
    const answers = options.map(({ name, template_id }) => this.#write(property, name, template_id));
    await this.#navigation.openModal(
      PropertyDescriptionGeneratorComponent,
      { answers },
      { style: 'modal-question', closeOnOutside: false },
    );
    // Promise.all keeps the order of the options, so the index pairs each text with its name.
    // Empty texts drop out: the answers "A" and "" for description and site_title leave only the
    // description.
    const written = (await Promise.all(answers)).flatMap((text, i) =>
      text ? [[options[i]!.name, text] as const] : [],
    );
    // Passing the options matters: a site description that was requested but failed is left out,
    // not replaced by the description.
    return withSiteDescription(Object.fromEntries(written), property, options);
  }

  /** Writes one text, with the agency's template or one that the user chooses. Empty when it failed. */
  async writeOne(property: Property, field: string, choose = false): Promise<string> {
    if (!this.integrations().openai?.active) {
      // While nothing has been read, it isn't known whether the service is off, so the general
      // error is shown.
      this.#notices.error(this.integrations() === UNREAD ? 'openai_text_error' : 'openai_integration_disabled');
      return '';
    }
    const usual = templateOf(field, this.integrations());
    // Without a usual template the user is asked even if choose is false. Leaving the choice empty
    // sends no request.
    const template = usual && !choose ? usual : await this.#showOpenAITextTemplates();
    return template ? this.#write(property, field, template) : '';
  }

  async enableIntegrationChatGPT(): Promise<void> {
    if (
      !(await this.#dialogs.confirm({ title: 'openai_integration_free_quota', message: 'openai_integration_enabled' }))
    )
      return;
    const integration = this.integrations().openai;
    const saved = await this.#navigation.openModal(
      'IntegrationsFormModalComponent',
      { integration, integrationTypeSelected: IntegrationTypeEnum.openai, formDisabled: !!integration?.admin },
      { style: 'integration-form-modal modal-tablet-full-screen modal-desktop-large-size' },
    );
    // The saved form may have switched the service on, which changes mayEnable and the templates.
    if (saved) this.#getIntegrationChatGPT();
  }

  #getIntegrationChatGPT(): void {
    // A failed read leaves the signal as it was: UNREAD at first, later the previous integrations.
    this.#integrationsService
      .getIntegrations('openai')
      .subscribe({ next: (integrations) => this.#integrations.set(integrations), error: () => undefined });
  }

  async #showOpenAITextTemplates(): Promise<string> {
    const chosen = await this.#navigation.openModal('settings/text-templates', pickFromGroup('ai'), LARGE);
    return chosen?.db_id ?? '';
  }

  async #write(property: Property, field: string, template: string): Promise<string> {
    try {
      const asked = this.#properties.generateDescriptionChatGPT(property, `template_${field}`, template);
      // A request without an answer after 60 seconds fails here and ends in the catch block like
      // any other error.
      return fitAnswer(field, (await firstValueFrom(asked.pipe(timeout(PATIENCE)))).message ?? '');
    } catch (error) {
      const isOff = error instanceof RequestError && error.status === 400 && error.message === propertyRefusals.aiIsOff;
      this.#notices.error(isOff ? 'openai_integration_disabled' : 'openai_text_error');
      return '';
    }
  }
}
