/*
 * Holds the draft of a network and saves it. The steps all write into one form over that draft,
 * which is compared with the original to tell whether anything has changed. Saving normalises the
 * draft, then either creates the network or merges the edits into the latest stored state, and
 * closes the screen with the result. After a failure the screen stays open with the draft intact,
 * and the wizard frame gets the reason.
 */
import { Component, computed, inject, input, linkedSignal, type OnInit, signal, viewChild } from '@angular/core';
import { form, pattern, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { failWith } from '#core/requests/request-error';
import { Merging } from '#core/notices/merging.service';
import { FormMode } from '#core/utils/enumerations';
import { NamedRules } from '#core/validation/named-rules';
import { WizardFrameComponent } from '#widgets/wizard/wizard-frame.component';
import { WizardStepComponent } from '#widgets/wizard/wizard-step.component';
import type { Network, NetworkUpdateError } from '../network';
import { NetworkService } from '../network.service';
import { checkEmptyFields, type NetworkDraft, toDraft } from './network-draft';
import { NetworkWizardStep1Component } from './network-wizard-step1.component';
import { NetworkWizardStep2Component } from './network-wizard-step2.component';
import { NetworkWizardStep3Component } from './network-wizard-step3.component';

/**
 * Edits a copy of a network in two steps, or creates one in three within the screen that adds networks. The screen
 * closes with the saved network.
 */
@Component({
  selector: 'network-wizard',
  imports: [
    NetworkWizardStep1Component,
    NetworkWizardStep2Component,
    NetworkWizardStep3Component,
    TranslatePipe,
    WizardFrameComponent,
    WizardStepComponent,
  ],
  template: `
    <wizard-frame
      [title]="('network_edit' | translate) + ': ' + network()?.name"
      [embedded]="isNew()"
      [form]="fields"
      [formType]="formType()"
      [changed]="changed()"
      [saving]="showLoading()"
      [noticeDuration]="5000"
      [saveText]="isNew() ? 'create_network_group' : 'save'"
      [(step)]="viewIndex"
      (save)="save()"
    >
      <wizard-step name="data" [fields]="[fields.name, fields.rental_updated_days, fields.sale_updated_days]">
        <network-wizard-step1 [network]="fields" />
      </wizard-step>
      <wizard-step name="contact" [fields]="[fields.email]">
        <network-wizard-step2 [network]="fields" />
      </wizard-step>
      @if (isNew()) {
        <wizard-step name="network_members" [problem]="members.problem()">
          <network-wizard-step3 #members [network]="fields" [viewIndex]="viewIndex()" />
        </wizard-step>
      }
    </wizard-frame>
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
  `,
})
export class NetworkWizardComponent implements OnInit {
  readonly network = input<Network>();
  /**
   * Awaited after an update and before the screen closes, so the caller's data can be fresh by
   * then.
   */
  readonly refreshNetwork = input<() => Promise<unknown>>();
  readonly formType = input<FormMode>(FormMode.Edit);
  readonly screen = inject<Screen<Network>>(Screen);

  readonly #networks = inject(NetworkService);
  readonly #dialogs = inject(Dialogs);
  readonly #merging = inject(Merging);
  readonly #texts = inject(TranslateUtils);
  readonly #rules = inject(NamedRules);
  /**
   * Needed only to report a failed save, when the view exists. Reading it earlier would throw.
   */
  private readonly wizard = viewChild.required(WizardFrameComponent);

  /**
   * What the network looked like when editing began. It serves both the check for changes and the
   * merge.
   */
  readonly #original = computed(() => toDraft(this.network()));
  /**
   * Writable, but starts again from the original if another network is passed in, which discards
   * the edits.
   */
  readonly #draft = linkedSignal(this.#original);
  protected readonly isNew = computed(() => this.formType() === FormMode.New);
  protected readonly viewIndex = signal(0);
  protected readonly showLoading = signal(false);
  /**
   * Compares contents, so a change that is undone by hand no longer counts.
   */
  protected readonly changed = computed(() => textOf(this.#draft()) !== textOf(this.#original()));
  /**
   * The form writes through to the draft signal, so save can read the draft without collecting
   * values from the fields.
   */
  protected readonly fields = form(this.#draft, (network) => {
    required(network.name);
    // A name of only spaces isn't empty to the rule above, so ask for at least one other
    // character.
    pattern(network.name, /\S/, { message: 'field_required' });
    // The list is one field with one error: the first that a trimmed address gives. If no address
    // gives one, or the list is empty, the result is undefined, which means valid.
    validate(network.email, ({ value }) =>
      value()
        .map((address) => this.#rules.check('email', address.trim()))
        .find(Boolean),
    );
  });

  ngOnInit(): void {
    // Editing needs a network. Check it here and not in the constructor, because inputs aren't set
    // before.
    if (!this.isNew() && !this.network()) this.screen.close();
  }

  protected async save(): Promise<void> {
    // Ignores a second tap while the first save is running, which could otherwise create the
    // network twice.
    if (this.showLoading()) return;
    const network = checkEmptyFields(this.#draft());
    this.showLoading.set(true);
    try {
      // The await must stay inside the try block, or a rejected save would skip the catch and
      // close the screen.
      this.screen.close(
        await (this.isNew() ? this.#create(network) : this.#dialogs.during(this.#updateNetwork(network), 'loading')),
      );
    } catch (error) {
      this.wizard().refuse(this.#wordsFor(error as string | NetworkUpdateError));
      // Reset only after a failure, so that the user can try again. After a success it stays on
      // while the screen closes.
      this.showLoading.set(false);
    }
  }

  #create(network: Network): Promise<Network> {
    // Resolves with the first reply, which is the network that the screen closes with.
    return firstValueFrom(this.#networks.createNetwork(network));
  }

  /**
   * Networks are saved as a whole. Apply the changes to the latest state, because a colleague may have saved others.
   */
  async #updateNetwork(edited: Network): Promise<Network> {
    // Fetch before merging. A failure here ends the update before anything is written.
    const latest = await firstValueFrom(
      this.#networks.getNetwork(edited.database).pipe(failWith('network_update_error')),
    );
    // Older clients have also stored the phones' flags, which aren't a colleague's edit.
    const now = checkEmptyFields(toDraft(latest));
    // The merge gets the edited state, the state before editing and the latest state. All three
    // have been through checkEmptyFields, so that differences in how empty fields are written
    // don't look like edits.
    const network = this.#merging.over(edited, checkEmptyFields(this.#original()), now);
    await firstValueFrom(this.#networks.updateNetwork(network));
    await this.refreshNetwork()?.();
    // Returns the merged network, which may also hold a colleague's changes, not just the user's
    // draft.
    return network;
  }

  /**
   * Plain text is passed on as it is. An object names an administrator: its message is translated,
   * and the name and the address in brackets follow directly, so a space before the name has to
   * come from the translation.
   */
  #wordsFor(error: string | NetworkUpdateError): string {
    if (typeof error === 'string') return error;
    const { message, namespace_administrator_name: name, namespace_administrator_email: email } = error;
    return `${this.#texts.getTranslation(message)}${name} (${email})`;
  }
}

/**
 * Normalises first, so that an empty field written in two ways counts as equal. The text depends
 * on the order of list entries too.
 */
const textOf = (draft: NetworkDraft): string => JSON.stringify(checkEmptyFields(draft));
