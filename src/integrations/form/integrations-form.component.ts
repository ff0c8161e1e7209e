/*
 * Edits one integration in a draft and saves it as a whole. The inputs open the draft, later
 * versions of the entry are merged into it, and the sections for the various kinds work on the
 * same field tree. Saving runs through fixed steps: agreement to the price where needed,
 * validation, the certificate for service invoices, a merge with the latest stored entry, and then
 * the update. A refusal by the server is turned into a message on the form or on the field at
 * fault.
 */
import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  type OnInit,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, toArray } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { RequestError } from '#core/requests/request-error';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSaving } from '#widgets/forms/form-saving';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { type InsurerRefusal, insurerRefusal } from '../insurer-refusal';
import type { Integration } from '../integration';
import { fillIntegration } from '../integration-defaults';
import { type IntegrationKind, type IntegrationStatus, type IntegrationTypeEnum, kindOf } from '../integration-kinds';
import { IntegrationsService } from '../integrations.service';
import { OfferedIntegrations } from '../offered-integrations.service';
import { integrationRefusals } from '../server-refusals';
import { IntegrationOpenaiComponent } from './ai/integration-openai.component';
import { IntegrationKavoriBankSlipComponent } from './banks/integration-kavori-bank-slip.component';
import { IntegrationPjbankComponent } from './banks/integration-pjbank.component';
import { ENotasComponent } from './enotas/enotas.component';
import { IntegrationDraft } from './integration-draft';
import { IntegrationInfoPopoverComponent } from './integration-info-popover.component';
import { IntegrationCrispComponent } from './messages/integration-crisp.component';
import { IntegrationProfilePictureComponent } from './messages/integration-profile-picture.component';
import { IntegrationWhatsappComponent } from './messages/integration-whatsapp.component';
import { IntegrationDwvComponent } from './networks/integration-dwv.component';
import { IntegrationOruloComponent } from './networks/integration-orulo.component';
import { IntegrationCredpagoComponent } from './rentals/integration-credpago.component';
import { IntegrationD4signComponent } from './rentals/integration-d4sign.component';
import { IntegrationDevolusVistoriaComponent } from './rentals/integration-devolus-vistoria.component';
import { IntegrationMigrasegurosComponent } from './rentals/integration-migraseguros.component';
import { IntegrationGoogleAnalyticsComponent } from './site/integration-google-analytics.component';
import { IntegrationMailchimpComponent } from './site/integration-mailchimp.component';
import { IntegrationGoogleMapsComponent, IntegrationKavoriErpComponent } from './site/key-sections.component';

/** Integrations that cost money. The user must agree to the price before activating one. */
const CHARGED: readonly IntegrationKind[] = ['orulo', 'whatsapp', 'openai', 'dwv'];

/**
 * The frame of all integration forms: the partner's description, the switch and saving, around the section of one kind.
 */
@Component({
  selector: 'integrations-form',
  imports: [
    ENotasComponent,
    FormField,
    FormFrameComponent,
    IntegrationCredpagoComponent,
    IntegrationCrispComponent,
    IntegrationD4signComponent,
    IntegrationDevolusVistoriaComponent,
    IntegrationDwvComponent,
    IntegrationGoogleAnalyticsComponent,
    IntegrationGoogleMapsComponent,
    IntegrationKavoriBankSlipComponent,
    IntegrationKavoriErpComponent,
    IntegrationMailchimpComponent,
    IntegrationMigrasegurosComponent,
    IntegrationOpenaiComponent,
    IntegrationOruloComponent,
    IntegrationPjbankComponent,
    IntegrationProfilePictureComponent,
    IntegrationWhatsappComponent,
    ItemEmptyMessageComponent,
    ReadingNoteComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './integrations-form.component.html',
  styleUrl: './integrations-form.component.css',
  providers: [IntegrationDraft],
})
export class IntegrationsFormComponent implements OnInit {
  readonly integration = input.required<Integration>();
  readonly integrationTypeSelected = input.required<IntegrationTypeEnum>();
  /** Despite its name, true lets the user change the settings. */
  readonly formDisabled = input(false);
  /** The user has already agreed to activate the integration. */
  readonly switchOn = input(false);
  readonly integrationUpdated = output<void>();

  readonly #service = inject(IntegrationsService);
  readonly #offered = inject(OfferedIntegrations);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #isAdmin = inject(PermissionStoreService).isAdmin;
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Undefined unless the section for service invoices is rendered, so every use has to allow for
   * that.
   */
  private readonly eNotas = viewChild<ENotasComponent>('ENotasComponent');

  protected readonly draft = inject(IntegrationDraft);
  protected readonly fields = this.draft.fields;
  protected readonly kind = computed(() => kindOf(this.integrationTypeSelected()));
  /**
   * The cast narrows the kind's fields to those that all entries share, so code that serves every
   * kind can reach them.
   */
  protected readonly common = computed(() => this.fields[this.kind()] as FieldTree<Integration>);
  protected readonly attempts = new SaveAttempts(this.fields, 'integration-form');
  /**
   * A chosen certificate isn't part of the draft's entry, so it has to be counted separately as
   * something unsaved.
   */
  protected readonly saving = new FormSaving(
    () => this.draft.isChanged() || !!this.eNotas()?.existeCertificadoParaEnviar(),
  );
  protected readonly messageError = signal<InsurerRefusal | undefined>(undefined);
  /** Bank slips can only be switched on after the bank has approved the agency. */
  protected readonly awaited = computed((): Exclude<IntegrationStatus, 'active'> | '' => {
    // Empty for other kinds and for an approved agency; otherwise the status itself, such as
    // "in_approval".
    const status = this.fields.kavoriBankSlip.status().value();
    return this.kind() === 'kavoriBankSlip' && status !== 'active' ? status : '';
  });

  constructor() {
    // The entry's `admin` says whether the server accepts changes by this user, who may not be an administrator. It was
    // read when the form opened, so it no longer counts for administrators who have lost that right since.
    const wasAdmin = this.#isAdmin();
    // A user who wasn't an administrator at the start may edit if the entry's `admin` is true. One
    // who was and lost the right may not, whatever the entry says. `formDisabled` must be true in
    // either case.
    effect(() => {
      const mayChange = this.#isAdmin() || (!wasAdmin && this.integration().admin);
      this.draft.mayChange.set(this.formDisabled() && mayChange);
    });
    // Runs again when the opener passes a newer entry, as the modal does once the stored one has
    // been read. `catchUp` reads and writes the draft's signals, so without `untracked` each edit
    // would trigger this effect. It also needs the draft's kind, which `ngOnInit` has set before
    // the first run.
    effect(() => {
      const latest = this.integration();
      untracked(() => this.draft.catchUp(latest));
    });
  }

  ngOnInit(): void {
    this.draft.open(this.kind(), this.integration());
    // Must follow `open`, which sets the kind that `switchOn` reads and would overwrite the switch
    // if it came later.
    if (this.switchOn()) this.draft.switchOn();
  }

  protected async confirmedSave(): Promise<void> {
    // Compares with the state at opening, so saving an integration that was already active doesn't
    // ask about the price again.
    const switchedOn = this.draft.entry().active && !this.draft.wasActive();
    // The form is checked before the popover opens, so nobody is asked to agree to a price for an
    // entry that can't be saved yet.
    if (switchedOn && CHARGED.includes(this.kind()) && !(this.attempts.check() && (await this.#agreed()))) return;
    await this.save();
  }

  /** `request` asks the partner for something with this save only. If saving fails, the request isn't kept. */
  protected async save(request: object = {}): Promise<void> {
    // Ignores a second click while a save is still running.
    if (this.saving.running() || !this.attempts.check()) return;
    const eNotas = this.eNotas();
    const hasCity = !!this.fields.eNotas.endereco.codigoIbgeCidade().value();
    // An inactive entry may be saved without a city. The fallback text covers the case that the
    // section isn't there or names nothing missing.
    if (this.kind() === 'eNotas' && this.draft.entry().active && !(hasCity && eNotas?.isValid()))
      return this.attempts.refuse(eNotas?.missing() ?? 'enotas_choose_city_first');
    // Removes the insurer's refusal of the previous attempt, which would otherwise stay visible
    // during this one.
    this.messageError.set(undefined);
    await this.saving.attempt(
      async () => {
        // The certificate goes first: if it isn't accepted, the entry isn't saved and the form
        // stays open.
        if (eNotas?.existeCertificadoParaEnviar() && !(await eNotas.sendCertificate())) return;
        // Has to come before the entry is built below, or the colleague's changes would be
        // overwritten with older values.
        await this.#catchUp();
        // Emptied fields are saved with their defaults.
        const entry = { ...fillIntegration(this.kind(), this.draft.entry()), ...request };
        // `request` is spread last and so wins over the draft's reset value, but it isn't written
        // to the draft. A failed update rejects here, so the notice and the output below follow a
        // successful save only.
        const { message } = await firstValueFrom(this.#service.updateIntegration(entry));
        this.#notices.show(message);
        this.integrationUpdated.emit();
      },
      (refusal) => this.#refused(refusal),
    );
  }

  /** Entries are saved as a whole, so first take over what a colleague has saved while this form was open. */
  async #catchUp(): Promise<void> {
    // Only the insurer's entry contains the administrator's data.
    const entries = this.kind() === 'migraSeguros' ? this.#offered.read() : this.#service.getIntegrations();
    // Waits until the stream completes, since it may give several readings. A failed reading
    // rejects and stops the save before the entry is sent.
    const read = await firstValueFrom(entries.pipe(toArray()));
    // The first and last readings are the same if there was just one, and both are undefined if
    // there was none.
    const [isStored, latest] = [read[0], read.at(-1)].map((all) => all?.[this.kind()]);
    // Without the kind in both readings the draft stays as it is and is saved unmerged.
    if (isStored && latest) this.draft.catchUp(latest);
  }

  /**
   * The order matters: a refused key is tied to its field and the insurer's refusal gets its own
   * text before the status is looked at. After that, 403 names the missing right, 400 shows the
   * server's own message, and anything else, such as 500, gives the general error.
   */
  #refused({ status, message }: RequestError): void {
    this.messageError.set(insurerRefusal(message));
    if (message === integrationRefusals.apiKeyInvalid) this.attempts.refuse(message, this.common().api_key);
    else if (this.messageError()) this.attempts.refuse('migra_seguros_refused');
    else if (status === 403) this.attempts.refuse('integration_only_administrators');
    else this.attempts.refuse(status === 400 ? message : 'integration_update_error');
  }

  async #agreed(): Promise<boolean> {
    // The same values go to every kind, but the popover uses the last two for `orulo` alone.
    const params = {
      integration: this.kind(),
      content: this.#texts.getTranslation('orulo_value_content'),
      showReduceValue: true,
    };
    // The popover is attached to the main button in the frame's footer. The selector relies on the
    // markup of `form-frame`, so a change there must be followed here.
    const element = this.#host.querySelector('form-frame > footer .main')!;
    // Cancelling gives undefined, which counts as not agreed.
    return !!(await this.#navigation.openPopover(IntegrationInfoPopoverComponent, params, {
      element,
      style: 'integration-popover',
    }));
  }
}
