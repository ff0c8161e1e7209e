import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { Contact } from '#contacts/contact';
import { type CfAnalysis, type CfAnalysisSuitor, fillAnalysis } from '../../analysis';
import { documentKind, documentOf } from '../../inputs/parties/parties';
import { PartyContacts } from '../../inputs/parties/party-contacts.service';
import { AnalysisUtilsService } from '../analysis-utils.service';
import { mergeAnalysis, withTotal } from './analysis-rules';
import { addSuitor, type Applicant, changeSuitor, openedSuitor, snapshotOf, suitorKey } from './suitors';

type Changes = Partial<CfAnalysis> | ((analysis: CfAnalysis) => Partial<CfAnalysis>);

/** The analysis that the form edits. All parts of the form read and change it here. */
@Injectable()
export class AnalysisDraft {
  readonly #people = inject(PartyContacts);
  readonly #utils = inject(AnalysisUtilsService);
  readonly #life = inject(DestroyRef);
  readonly #stored = signal(fillAnalysis());
  readonly #analysis = signal(fillAnalysis());
  readonly #edited = signal(false);
  /** Keys of the applicants whose contact has been read for its CPF or CNPJ. */
  readonly #checked = new Set<string>();

  /** The analysis as the server has it; blank before the first save. */
  readonly stored = this.#stored.asReadonly();
  readonly analysis = this.#analysis.asReadonly();
  readonly edited = this.#edited.asReadonly();
  readonly mayWrite = computed(() => this.#utils.mayChange(this.#stored()));
  readonly mayDelete = computed(() => this.#utils.mayDelete(this.#stored()));
  /** Nothing can be edited while the provider is working on the analysis. */
  readonly editLinksPermitted = computed(() => this.mayWrite() && this.#stored().status !== 'waiting_analysis');

  open(stored: CfAnalysis): void {
    const analysis = fillAnalysis(stored);
    this.#stored.set(analysis);
    this.#analysis.set(toEdit(analysis));
    this.#edited.set(false);
    this.#checked.clear();
    this.#checkDocuments();
  }

  /** Merges a newer version from the server. Fields that the user has edited here stay. */
  catchUp(stored: CfAnalysis): void {
    const [before, now] = [this.#stored(), fillAnalysis(stored)];
    this.#stored.set(now);
    this.#analysis.update((edited) => mergeAnalysis(edited, toEdit(before), toEdit(now)));
    this.#checkDocuments();
  }

  /** Unlike `change`, keeps the status: the report stays valid under another name. */
  rename(name: string): void {
    this.#edited.set(true);
    this.follow({ name });
  }

  /** Applies a change by the user. A finished analysis must then be analyzed again. */
  change(changes: Changes): void {
    this.#edited.set(true);
    this.follow(changes);
    if (this.#analysis().status === 'analysis_done') this.follow({ status: 'reanalyze' });
  }

  /** Applies values of linked records, which don't count as edited by the user. */
  follow(changes: Changes): void {
    this.#analysis.update((now) => withTotal({ ...now, ...(typeof changes === 'function' ? changes(now) : changes) }));
    this.#checkDocuments();
  }

  addContacts(contacts: readonly Applicant[]): void {
    const before = this.#analysis().suitors;
    const suitors = contacts.reduce((list, contact) => addSuitor(list, contact), before);
    if (suitors !== before) this.change({ suitors });
  }

  changeSuitor(applicant: CfAnalysisSuitor, changes: Partial<CfAnalysisSuitor>): void {
    this.change(({ suitors }) => ({ suitors: changeSuitor(suitors, suitorKey(applicant), changes) }));
  }

  /** Opens the applicant's contact form at the CPF or CNPJ. */
  async addContactDocument(applicant: CfAnalysisSuitor): Promise<void> {
    const contact = await this.#people.complete(keysOf(applicant), documentKind(applicant.contact_type));
    if (contact) this.changeSuitor(applicant, withDocument({ suitor: snapshotOf(contact) }, contact));
  }

  /** Searches and leases return contacts without CPF or CNPJ, so each new applicant's contact is read once. */
  #checkDocuments(): void {
    const { suitors } = this.#analysis();
    for (const key of this.#checked) if (!suitors.some((one) => suitorKey(one) === key)) this.#checked.delete(key);
    for (const applicant of suitors) {
      const key = suitorKey(applicant);
      if (applicant.document_valid || this.#checked.has(key)) continue;
      this.#checked.add(key);
      this.#people
        .read(keysOf(applicant))
        .pipe(takeUntilDestroyed(this.#life))
        .subscribe((contact) => contact && this.#takeDocument(key, contact));
    }
  }

  #takeDocument(key: string, contact: Contact): void {
    this.#analysis.update((analysis) => ({
      ...analysis,
      suitors: analysis.suitors.map((one) => (suitorKey(one) === key ? withDocument(one, contact) : one)),
    }));
  }
}

const toEdit = (stored: CfAnalysis): CfAnalysis => ({ ...stored, suitors: stored.suitors.map(openedSuitor) });

function keysOf(applicant: CfAnalysisSuitor): Pick<Contact, 'code' | 'db_id' | 'type'> {
  const { code, type = applicant.contact_type } = applicant.suitor;
  return { code, db_id: suitorKey(applicant), type };
}

function withDocument<T extends Pick<CfAnalysisSuitor, 'suitor'>>(applicant: T, contact: Contact): T {
  const document = documentOf(contact);
  const suitor = { ...applicant.suitor, ...(document && { [documentKind(contact.type)]: document }) };
  return { ...applicant, suitor, document_valid: !!document };
}
