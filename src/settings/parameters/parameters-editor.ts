import { computed, Directive, inject, input, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { firstValueFrom, of } from 'rxjs';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { fillParameters } from '#core/agency/fill-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { refusalKeys } from '#core/requests/refusals';
import { CurrentUserService } from '#core/user/current-user.service';
import { differ } from '#core/utils/differ';
import { editedGroups } from '#core/utils/edited-over';
import { keepTyped } from '#widgets/forms/keep-typed';

/** The base of all screens that edit the agency's parameters: reads and saves them. */
@Directive()
export abstract class ParametersEditor {
  /** The opener's copy. Without it the parameters are read from the server. */
  readonly parameters = input<AgencyParameters>();
  /** A stored revision to show instead of the current parameters. */
  readonly parametersRevision = input<AgencyParameters>();
  readonly readOnly = input(false);
  readonly screen = inject<Screen<AgencyParameters>>(Screen);

  readonly #service = inject(ParametersService);
  readonly #users = inject(CurrentUserService);
  readonly #refusal = refusalKeys();
  protected readonly notices = inject(NoticeService);
  protected readonly read = rxResource({
    params: () => ({ given: this.parametersRevision() ?? this.parameters() }),
    stream: ({ params: { given } }) => (given ? of(given) : this.#service.getParameters()),
  });
  protected readonly stored = computed(() => (this.read.hasValue() ? this.read.value() : undefined));
  protected readonly filled = computed(() => fillParameters(this.stored() ?? {}));
  protected readonly showLoading = signal(false);
  /** The translation key of the last error while saving. */
  protected readonly failure = signal('');

  /** Asks before unsaved changes are lost. Call it in the constructor. */
  protected keep<T>(draft: () => T, original: () => T): void {
    keepTyped({ isChanged: () => differ(draft(), original()), isSaving: this.showLoading });
  }

  /**
   * Saves groups and returns the whole record; undefined after an error. Pass a function for groups that depend on the
   * latest stored ones.
   */
  protected async store(
    groups: AgencyParameters | ((now: AgencyParameters) => AgencyParameters),
  ): Promise<AgencyParameters | undefined> {
    if (this.showLoading() || this.readOnly()) return undefined;
    this.showLoading.set(true);
    this.failure.set('');
    try {
      const now = await firstValueFrom(this.#service.getParameters());
      // `fillParameters` corrects some stored values, so both states must have passed through it.
      const edited =
        typeof groups === 'function' ? groups(now) : editedGroups(groups, this.filled(), fillParameters(now));
      await firstValueFrom(this.#service.updateParameters(edited));
      const saved = { ...now, ...edited };
      // Other screens use this copy without reading the parameters again.
      this.#users.agencyParameters = saved;
      return saved;
    } catch (error) {
      this.failure.set(this.#refusal(error, 'parameters_update_error'));
      return undefined;
    } finally {
      this.showLoading.set(false);
    }
  }

  protected async storeAndClose(groups: AgencyParameters): Promise<void> {
    const saved = await this.store(groups);
    if (!saved) return;
    this.notices.show('parameters_saved');
    this.screen.close(saved);
  }
}
