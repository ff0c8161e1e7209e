import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { CfAnalysis } from '../analysis';
import { AnalysisService } from '../analysis.service';
import { AnalysisRights } from './analysis-rights';

/** Actions on a whole analysis, shared by the list and the form. */
@Injectable({ providedIn: 'root' })
export class AnalysisUtilsService {
  readonly #analyses = inject(AnalysisService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #rights = inject(AnalysisRights);
  readonly #user = inject(CurrentUserService).user;

  /** Emits after an analysis was saved in a form opened by this service, or deleted from its menu. */
  readonly updateEmit = new Subject<void>();

  mayChange(analysis: CfAnalysis): boolean {
    return this.#rights.mayWrite(this.#whose(analysis));
  }

  /** Only drafts can be deleted: the provider has charged for analyses that were sent. */
  mayDelete(analysis: CfAnalysis): boolean {
    return analysis.status === 'draft' && this.#rights.mayDelete(this.#whose(analysis));
  }

  async showMenu(event: Event, analysis: CfAnalysis): Promise<void> {
    const items = [
      { name: 'edit_analysis', icon: 'edit', enabled: true },
      { name: 'delete', icon: 'delete', enabled: this.mayDelete(analysis) },
    ];
    const chosen = await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event });
    if (chosen === items[0]) await this.editAnalysis(analysis);
    else if (chosen === items[1] && (await this.deleteAnalysis(analysis))) this.updateEmit.next();
  }

  showFormAnalysis(): Promise<void> {
    return this.#openForm({});
  }

  editAnalysis({ db_id }: CfAnalysis): Promise<void> {
    return this.#openForm({ analysisId: db_id! });
  }

  /** Asks the user first. Resolves with true if the analysis was deleted. */
  async deleteAnalysis({ db_id }: CfAnalysis): Promise<boolean> {
    const question = { title: 'analysis_delete', style: 'cancellation-confirmation-alert' };
    if (!(await this.#dialogs.confirm(question))) return false;
    try {
      await this.#dialogs.during(firstValueFrom(this.#analyses.deleteAnalysis(String(db_id))));
      return true;
    } catch {
      this.#notices.error('analysis_delete_error');
      return false;
    }
  }

  #whose({ db_id, user }: CfAnalysis): 'own' | 'other' {
    return !db_id || user?.email === this.#user()?.profile.email ? 'own' : 'other';
  }

  async #openForm(params: { analysisId?: string }): Promise<void> {
    if (await this.#navigation.openModal('AnalysisFinancingFormComponent', params, LARGE_FORM)) this.updateEmit.next();
  }
}
