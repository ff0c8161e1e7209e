import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { Contact } from '#contacts/contact';
import { type CfAnalysis, type CfAnalysisSuitor, fillAnalysis } from '../../analysis';
import { documentKind, documentOf } from '../../inputs/parties/parties';
import { PartyContacts } from '../../inputs/parties/party-contacts.service';
import { AnalysisUtilsService } from '../analysis-utils.service';
import { analysisOver, withTotal } from './analysis-rules';
import { addSuitor, type Applicant, changeSuitor, openedSuitor, snapshotOf, suitorKey } from './suitors';

type Changes = Partial<CfAnalysis> | ((analysis: CfAnalysis) => Partial<CfAnalysis>);

/** The analysis that a form works on; all its parts read and change it here. */
@Injectable()
export class AnalysisDraft {
  readonly #people = inject(PartyContacts);
  readonly #utils = inject(AnalysisUtilsService);
  readonly #life = inject(DestroyRef);
  readonly #stored = signal(fillAnalysis());
  readonly #analysis = signal(fillAnalysis());
  readonly #edited = signal(false);
  /** The keys of the applicants whose contact was asked for its document. */
  readonly #checked = new Set<string>();

  /** As the server has it; a blank one before the first save. */
  readonly stored = this.#stored.asReadonly();
  readonly analysis = this.#analysis.asReadonly();
  readonly edited = this.#edited.asReadonly();
  readonly mayWrite = computed(() => this.#utils.mayChange(this.#stored()));
  readonly mayDelete = computed(() => this.#utils.mayDelete(this.#stored()));
  /** What the provider is looking at stays as it was sent. */
  readonly editLinksPermitted = computed(() => this.mayWrite() && this.#stored().status !== 'waiting_analysis');

  open(stored: CfAnalysis): void {
    const analysis = fillAnalysis(stored);
    this.#stored.set(analysis);
    this.#analysis.set(toEdit(analysis));
    this.#edited.set(false);
    this.#checked.clear();
    this.#checkDocuments();
  }

  /** Takes in what a colleague has saved since. What was edited here stays. */
  catchUp(stored: CfAnalysis): void {
    const [before, now] = [this.#stored(), fillAnalysis(stored)];
    this.#stored.set(now);
    this.#analysis.update((edited) => analysisOver(edited, toEdit(before), toEdit(now)));
    this.#checkDocuments();
  }

  /** The name is the agency's own affair; the report holds under any. */
  rename(name: string): void {
    this.#edited.set(true);
    this.follow({ name });
  }

  /** What the user changes. A finished analysis must then be made again. */
  change(changes: Changes): void {
    this.#edited.set(true);
    this.follow(changes);
    if (this.#analysis().status === 'analysis_done') this.follow({ status: 'reanalyze' });
  }

  /** What follows from the records that were linked; nobody has typed it. */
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

  /** Opens the applicant's contact at its CPF or CNPJ. */
  async addContactDocument(applicant: CfAnalysisSuitor): Promise<void> {
    const contact = await this.#people.complete(keysOf(applicant), documentKind(applicant.contact_type));
    if (contact) this.changeSuitor(applicant, withDocument({ suitor: snapshotOf(contact) }, contact));
  }

  /** Searches and leases don't tell a contact's document, so each newcomer is read once. */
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
