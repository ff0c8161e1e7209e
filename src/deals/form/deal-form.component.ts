/*
 * Creates or edits a deal and coordinates the sections that share it. The inputs give a starting
 * deal, from which two signals begin: #deal, the state without the user's edits, and dealLocal,
 * which the sections change. The difference between them decides whether there is anything to save
 * and what is merged into the server's latest deal. Values that the form fills in itself must
 * therefore reach both, through #complete. Both save() and openReport() store through #store; the
 * first closes the form, while the second reads the deal again and goes on with it.
 */
import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { applyEach, type FieldTree, form, FormField, type SchemaPathTree, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { differ } from '#core/utils/differ';
import { Merging } from '#core/notices/merging.service';
import { NoticeService } from '#core/notices/notice.service';
import { refusalKeys } from '#core/requests/refusals';
import { messageContains, type RequestError } from '#core/requests/request-error';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputTextareaComponent } from '#widgets/fields/input-textarea.component';
import { leaveOpenField } from '#widgets/forms/catch-up';
import { customFieldRules } from '#widgets/forms/custom-field-rules';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { FormSaving } from '#widgets/forms/form-saving';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { type Deal, type DealDetails, fillDeal, settledDeal } from '../deal';
import { DealFieldService } from '../deal-field.service';
import { DealService } from '../deal.service';
import { statementOf } from '../inputs/commission-statement';
import { maySplitCommissions } from '../inputs/deal-rights';
import type { DealPartner } from '../names';
import type { PipelineGroup } from '../pipelines/pipeline';
import { PipelineGroupService } from '../pipelines/pipeline-group.service';
import type { PropertyReserve } from '../property-reserve';
import { dealRefusals } from '../server-refusals';
import { waitsForBooks } from './commission/commission-split';
import { type CommissionReport, DealCommissionComponent } from './commission/deal-commission.component';
import {
  asSent,
  changesIn,
  dealFault,
  dealToSend,
  inGroup,
  lacksContact,
  splitOf,
  typeInDeal,
  wholeDeal,
  withContact,
  withFields,
} from './deal-draft';
import { DealFieldsFormComponent } from './deal-fields-form.component';
import { DealFormDataComponent } from './deal-form-data.component';
import { DealFormHeaderComponent } from './deal-form-header.component';
import { DealFormPlaceComponent } from './deal-form-place.component';
import { DealFormProfileComponent } from './deal-form-profile.component';
import { DealFormVacationComponent } from './deal-form-vacation.component';
import { mergedDeal } from './deal-merging';
import { DealTitles } from './deal-titles.service';
import { isPresent } from './entries';

/**
 * Clones the deal, so edits don't reach the caller's object. A deal read again for merging goes
 * through here too, so both sides of a comparison are prepared alike.
 */
const toEdit = (deal: Deal): Deal => withFields(fillDeal(structuredClone(deal)), deal.fields);

/** Creates or edits a deal. All sections edit the same copy. */
@Component({
  selector: 'deal-form',
  imports: [
    DealCommissionComponent,
    DealFieldsFormComponent,
    DealFormDataComponent,
    DealFormHeaderComponent,
    DealFormPlaceComponent,
    DealFormProfileComponent,
    DealFormVacationComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    InputTextareaComponent,
    TranslatePipe,
  ],
  templateUrl: './deal-form.component.html',
  styleUrls: ['../../widgets/forms/form-columns.css', '../inputs/field-rows.css'],
})
export class DealFormComponent {
  readonly deal_details = input<DealDetails>();
  readonly contact = input<DealPartner>();
  readonly contactDealLink = input<boolean>();
  readonly createDealBySearch = input<boolean>();
  readonly locale = input<string>();
  readonly pipelineGroupSelected = input<PipelineGroup | null>();
  readonly propertyReserves = input<readonly PropertyReserve[]>();
  readonly blockCommission = input<boolean>();
  readonly formSection = input<'deal-form-profile' | 'deal-commission'>();
  readonly add_participants = input<boolean>();
  readonly screen = inject<Screen<Deal>>(Screen);

  readonly #deals = inject(DealService);
  readonly #groups = inject(PipelineGroupService);
  readonly #fields = inject(DealFieldService);
  readonly #titles = inject(DealTitles);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #merging = inject(Merging);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #refusal = refusalKeys();
  readonly #user = inject(CurrentUserService).user;
  readonly #permissions = inject(PermissionStoreService);
  /**
   * Optional, like the two queries below the header's, because these sections may not be in the
   * template at the moment.
   */
  private readonly profiles = viewChild(DealFormProfileComponent);
  private readonly header = viewChild.required(DealFormHeaderComponent);
  private readonly place = viewChild(DealFormPlaceComponent);
  private readonly commission = viewChild(DealCommissionComponent, { read: ElementRef<HTMLElement> });

  /**
   * If an input read here changes, the deal is built again and both linked signals start over,
   * which drops the edits made so far.
   */
  readonly #start = computed(() => {
    const details = this.deal_details();
    if (details) return toEdit(details.deal);
    // The form is created before the inputs are set, so this must depend on them.
    const [contact, group] = [this.contact(), this.createDealBySearch() ? undefined : this.pipelineGroupSelected()];
    // #newDeal reads the current user. If that were tracked, a change of the user's data would
    // rebuild the deal and wipe what was typed.
    return untracked(() => this.#newDeal(contact, group));
  });
  /** Whether the user can change the contact. If the form was opened with one, only if the caller allows it. */
  protected readonly removeLink = computed(() => !this.#start().contact_id || !!this.contactDealLink());
  /** The deal without the user's changes. */
  readonly #deal = linkedSignal(this.#start);
  /**
   * Starts as the very object that #deal holds, so it has to be replaced and not changed in place.
   * Otherwise both would change, and #isChanged would find no difference.
   */
  protected readonly dealLocal = linkedSignal(this.#start);
  /** The deal as it was saved for a report, while the form stayed open. */
  #stored?: Deal;

  protected readonly groups = rxResource({ stream: () => this.#groups.getPipelineGroups(true) });
  /**
   * Only an explicit false hides a group; one without the flag is offered.
   */
  protected readonly pipelineGroups = computed(() =>
    this.groups.hasValue() ? this.groups.value().filter((group) => group.has_permission !== false) : [],
  );
  readonly #groupId = computed(() => this.dealLocal().pipeline_group_id);
  /**
   * The deal's own group and the preselected one are searched as well, so a deal in a group that
   * isn't offered to the user still has its group and type. The offered groups come first and win
   * if a key occurs twice.
   */
  protected readonly group = computed(() =>
    [...this.pipelineGroups(), this.#start().pipeline_group, this.pipelineGroupSelected()].find(
      (group): group is PipelineGroup => !!group && group.db_id === this.#groupId(),
    ),
  );
  protected readonly pipelineType = computed(() => this.group()?.pipeline_type ?? 'default');
  /** Only new deals need to load the fields: saved ones include the fields of their group. */
  readonly #fieldsWanted = linkedSignal(() => !this.#start().db_id);
  protected readonly groupFields = rxResource({
    // Undefined keeps the resource idle. That is the case for a saved deal until another group is
    // chosen, and for a deal without a group.
    params: () => (this.#fieldsWanted() && this.#groupId()) || undefined,
    stream: ({ params }) => this.#fields.getDealFieldsGrouped(params, this.#start().db_id ?? ''),
  });

  protected readonly commissionBlocked = computed(
    () => !!this.blockCommission() || !maySplitCommissions(this.#permissions.rules()),
  );
  /**
   * Cards have no split, and neither does a form whose commission is blocked. Validation and
   * sending both depend on this.
   */
  readonly #splits = computed(() => this.pipelineType() !== 'cards' && !this.commissionBlocked());
  /**
   * Works directly on dealLocal, so a field bound to the form and a section that updates the
   * signal change the same deal.
   */
  protected readonly form = form(this.dealLocal, (path) => {
    const fields = path.fields as SchemaPathTree<{ other_information: CustomField[][] }>;
    applyEach(fields.other_information, (row) => applyEach(row, customFieldRules));
    validate(path, ({ value }) => {
      const refused = this.place()?.refusesDate() ? 'date_not_available' : undefined;
      // An empty string is the fault for a missing contact, so ?? is needed here: || would skip
      // it. The refused date is reported only if the deal has no other fault.
      const message = dealFault(value(), this.pipelineType(), this.#splits()) ?? refused;
      return message === undefined ? undefined : { kind: 'deal', message };
    });
  });
  protected readonly fields = this.form.fields as FieldTree<FieldGroups>;
  protected readonly attempts = new SaveAttempts(this.form, 'deal-form');
  readonly #leaveField = leaveOpenField();
  protected readonly saving = new FormSaving(
    () => this.#isChanged(),
    () => this.#stored,
  );
  protected readonly title = computed(
    () => `${this.pipelineType() === 'cards' ? 'card' : 'deal'}_${this.dealLocal().db_id ? 'edit' : 'new'}`,
  );
  protected readonly defaultTitle = computed(() => this.#titles.byDefault(this.dealLocal(), this.group()));
  /**
   * Marks the missing contact only once an attempt to save has found faults, not while a new deal
   * is being filled in.
   */
  protected readonly alertField = computed(
    () => !!this.attempts.faults() && lacksContact(this.dealLocal(), this.pipelineType()),
  );
  /** Set if the last attempt to save only marked the missing contact. The next one names other mistakes. */
  protected readonly hasMarkedContact = signal(false);

  constructor() {
    // Kept before it is replaced, because the new check still has to ask the old one.
    const mayClose = this.screen.mayClose;
    this.screen.mayClose = () => {
      // A typed percentage counts only when the user leaves the field.
      if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
      return mayClose?.() ?? true;
    };
    effect(() => {
      const groups = this.pipelineGroups();
      // Untracked because this reads the deal's group. Otherwise each choice of a group would run
      // it again and write that group into #deal as well, so the choice would no longer count as
      // an edit.
      untracked(() => this.#preparePipelineGroups(groups));
    });
    effect(() => {
      const fields = this.groupFields.hasValue() ? this.groupFields.value() : undefined;
      // Goes into both copies, so loaded fields aren't taken for edits. withFields keeps what was
      // typed in fields that the new group also has.
      if (fields) untracked(() => this.#complete((deal) => withFields(deal, fields)));
    });
    // The sections exist only after the first rendering, so opening a dialog or scrolling has to
    // wait for it.
    afterNextRender(() => {
      if (this.add_participants()) this.header().openDealParticipantsComponent();
      if (this.formSection() === 'deal-form-profile') void this.profiles()?.profileNew();
      // Scroll after the dialog has focused its first field.
      if (this.formSection() === 'deal-commission')
        requestAnimationFrame(() => this.commission()?.nativeElement.scrollIntoView());
    });
  }

  protected chooseGroup(group: PipelineGroup): void {
    // From here on a saved deal needs loaded fields too, since the ones that came with it belong
    // to its old group.
    this.#fieldsWanted.set(true);
    this.dealLocal.update((deal) => inGroup(deal, group));
  }

  protected async save(): Promise<void> {
    const edits = !!this.dealLocal().db_id;
    const saved = await this.#store();
    if (!saved) return;
    if (edits) this.#notices.show(this.pipelineType() === 'cards' ? 'card_updated' : 'deal_updated');
    this.screen.close(saved);
  }

  /** Opens a report. The server creates it from the saved deal, so changes are saved first. */
  protected async openReport(report: CommissionReport): Promise<void> {
    // Taken before the field is left and the deal is saved, since both can replace the entries,
    // and the comparison by identity would then fail. Removed parts are skipped because the deal
    // read back no longer has them: with A removed and B and C left, C has index 1 before and
    // after.
    const place = this.dealLocal()
      .commissions.filter(isPresent)
      .findIndex((entry) => entry === report);
    // Leaving the field brings a typed value into the deal, so the check for changes on the next
    // line sees it.
    this.#leaveField();
    if ((!this.dealLocal().db_id || this.#isChanged()) && !(await this.#saveDealByCommission())) return;
    // Read anew, because saving has put in the stored deal with the keys that the report needs.
    const deal = this.dealLocal();
    const contact = deal.contact && { ...deal.contact, type: deal.contact.contact_type };
    // Find the commission by its index: one contact may have two, and the server keeps their order.
    const receipt =
      report === 'total'
        ? { contact, grossReceipt: deal.generate_gross_receipt, dealId: deal.db_id! }
        : { contact, dealCommission: deal.commissions[place]?.db_id };
    const params = report === 'statement' ? statementOf(deal, contact) : receipt;
    await this.#navigation.openModal('CommissionReportsComponent', params, LARGE);
  }

  #newDeal(contact?: DealPartner, group?: PipelineGroup | null): Deal {
    const { uid, profile } = this.#user()!;
    const user = { db_id: uid, name: profile.fullname, image_url: profile.profile_image_url };
    const partner = contact && { ...contact, type: typeInDeal(contact.type) };
    // There are no field groups yet, so null is passed; the fields follow once the group is known.
    // The group is applied last, to a deal that already has its user and contact.
    const deal = withContact(withFields(fillDeal({ user }), null), partner);
    return group ? inGroup(deal, group) : deal;
  }

  #preparePipelineGroups(groups: readonly PipelineGroup[]): void {
    // A stored deal keeps its group, and one created from a search gets none by itself.
    if (this.#start().db_id || this.createDealBySearch()) return;
    const chosen = groups.find(({ db_id }) => db_id === this.#groupId());
    // Keeps a group that the deal already has, else takes the default one, else the first. While
    // the groups are loading, or if there are none, nothing changes.
    const group = chosen ?? groups.find((one) => one.default) ?? groups[0];
    if (group) this.#complete((deal) => inGroup(deal, group));
  }

  /** Changes the deal without marking it as edited, for values that the form fills itself. */
  #complete(change: (deal: Deal) => Deal): void {
    // The change runs twice, once on each copy, so it must return a new deal and have no other
    // effect.
    this.#deal.update(change);
    this.dealLocal.update(change);
  }

  #isChanged(): boolean {
    return differ(this.dealLocal(), this.#deal());
  }

  async #saveDealByCommission(): Promise<boolean> {
    // Declining and dismissing the question both end here, with nothing saved.
    if (!(await this.#ask('alert_save_commission'))) return false;
    const saved = await this.#store();
    if (!saved) return false;
    // Read the deal again, because the reply to an update lacks the keys of new entries.
    const reading = firstValueFrom(this.#deals.getDeal(saved.db_id ?? saved.db_key));
    // A failed reading must not look like a failed save, so it becomes undefined and is handled
    // separately.
    const read = await this.#dialogs.during(reading).catch(() => undefined);
    if (!read) {
      // The form needs those keys to continue, so it closes. The deal is saved.
      this.#notices.error('deal_saved_without_report');
      this.screen.close(saved);
      return false;
    }
    this.#stored = read.deal.deal;
    // Both copies now hold the stored deal, so the form counts as unchanged, and the next save is
    // an update with a key.
    this.#complete(() => toEdit(read.deal.deal));
    return true;
  }

  /** Resolves with the saved deal; undefined if it wasn't saved, with the error shown in the form. */
  async #store(): Promise<Deal | undefined> {
    // A second click while a save is running must not send the deal twice.
    if (this.saving.running()) return undefined;
    const passes = this.attempts.check();
    // Has to follow the check, because alertField depends on the faults that the check finds.
    this.hasMarkedContact.set(this.alertField() && !this.attempts.failure());
    if (!passes) return undefined;
    const draft = dealToSend(this.dealLocal(), this.#deal(), this.pipelineType(), this.#splits());
    // A title of spaces counts as empty and gives way to the default one.
    const deal = { ...draft, title: draft.title.trim() || this.defaultTitle() };
    return this.saving.attempt(
      async () => {
        const now = await this.#booksNow(deal);
        // Undefined means that the user canceled, so nothing is sent. False goes on without
        // booking, which is why this isn't a plain test for a falsy value.
        if (now === undefined) return undefined;
        const sent = now ? { ...deal, generate_financial_transactions: true } : deal;
        if (!deal.db_id) return withSentContact(await firstValueFrom(this.#deals.insertDeal(asSent(sent))), sent);
        // changesIn lists only what differs, and the key doesn't, so it is added back.
        const edits = { ...changesIn(sent, this.#deal()), db_id: deal.db_id };
        await this.#merging.saveOver(
          edits,
          () => this.#deals.getDeal(deal.db_id!).pipe(map((read) => toEdit(read.deal.deal))),
          (now, clashes) => {
            // Here now is the deal as the server has it, not the answer about booking above. The
            // edits are merged with it before the whole deal is sent, so what others changed
            // elsewhere in the deal isn't undone.
            const merged = mergedDeal(edits, this.#deal(), now, clashes);
            return firstValueFrom(this.#deals.updateDeal(asSent(wholeDeal(now, merged, sent))));
          },
        );
        // The result is made from the user's own draft, so changes by others that were merged in
        // don't show in it.
        return settledDeal(deal);
      },
      (refusal) => this.attempts.refuse(this.#refusalOf(refusal, deal)),
    );
  }

  #refusalOf(refusal: RequestError, { db_id }: Deal): string {
    const { message } = refusal;
    // This refusal is recognized by a part of its message, the next two only by the exact text.
    // Others get a general message that depends on whether the deal was new.
    if (messageContains(message, dealRefusals.valueMissing)) return 'deal_creating_value_error';
    if (message === dealRefusals.contactNotFound) return 'contact_not_found';
    if (message === dealRefusals.commissionIsPaid) return 'commission_paid_error';
    return this.#refusal(refusal, db_id ? 'deal_update_error' : 'deal_creating_error');
  }

  /**
   * A changed split is booked when the deal is won; asks whether to book it now. Undefined if the user cancels, which
   * also cancels the save.
   */
  async #booksNow(deal: Deal): Promise<boolean | undefined> {
    const opened = this.#deal();
    // There is nothing to ask about if the deal is lost, if no part waits to be booked, or if the
    // split is the same as before the edits.
    if (deal.status === 'lost' || !waitsForBooks(deal, opened) || !differ(splitOf(deal), splitOf(opened))) return false;
    // A deal that is already won has no later moment to wait for, so it is booked without a
    // question.
    if (deal.status === 'win') return true;
    const waits = await this.#ask('alert_create_transaction_commission', {
      yes: 'when_to_win',
      no: 'launch_now',
      style: 'generate-transaction-commission',
    });
    // The yes button means waiting, so the answer is turned round: true becomes false, don't book
    // now. A cancel has to be passed on as it is, because !undefined would be true and book the
    // split.
    return waits === undefined ? undefined : !waits;
  }

  #ask(message: string, buttons = {}): Promise<boolean | undefined> {
    return this.#dialogs.ask({ title: `${this.#texts.getTranslation('attention')}!`, message, ...buttons });
  }
}

/** The services may name the contact without its key. */
function withSentContact(made: Deal, { contact_id, contact_type }: Deal): Deal {
  // Without a contact in the reply, or without a key and type in what was sent, there is nothing
  // to fill in.
  if (!made.contact || !contact_id || !contact_type) return made;
  return { ...made, contact: { ...made.contact, db_id: contact_id, contact_type: typeInDeal(contact_type) } };
}
