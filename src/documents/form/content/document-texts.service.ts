import { computed, type DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, firstValueFrom } from 'rxjs';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { keepAgency } from '#core/requests/keep-agency';
import { differ } from '#core/utils/differ';
import { type TextTemplate, type TextTemplateGroup, TextTemplateViewTypeEnum } from '#mail/text-template';
import { TextTemplateService } from '#mail/text-template.service';
import { type DocumentTextTemplate, emptyTextTemplate } from '../../document';
import { documentKinds } from '../../document-kinds';
import { DocumentRights } from '../../document-rights';
import { DocumentDraft } from '../document-draft.service';
import { formerLinks } from '../document-links';
import { isInUse } from '../document-rules';
import { LinkedRecords } from '../linked-records.service';
import { withRefilled } from './refilled-text';
import { transformLinkOf } from './template-links';

/** Groups of templates for messages and instructions, which are no documents. */
const NO_DOCUMENTS: readonly TextTemplateGroup[] = ['system', 'emails', 'whatsapp', 'ai', 'invoice'];
/** Debounce: one request per typed name. */
const PAUSE = 400;

/**
 * The document's texts. Those that nobody has edited are filled in again when links or the name change, and when a
 * draft is opened, as its records may have changed since.
 */
@Injectable()
export class DocumentTexts {
  readonly #draft = inject(DocumentDraft);
  readonly #templates = inject(TextTemplateService);
  readonly #rights = inject(DocumentRights);
  readonly #records = inject(LinkedRecords);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #link = computed(() => transformLinkOf(this.#draft.document()), {
    equal: (one, other) => !differ(one, other),
  });
  /** The links with which each text was filled in last. Texts of an opened draft have none. */
  readonly #links = new WeakMap<DocumentTextTemplate, object>();
  readonly #editors = new Set<() => Promise<unknown> | undefined>();

  constructor() {
    toObservable(this.#link)
      .pipe(debounceTime(PAUSE), takeUntilDestroyed())
      .subscribe(() => void this.#fillAgain().catch(() => this.#notices.error('text_template_get_error')));
  }

  /** Lets the user pick a template and adds its text. */
  async addContract(): Promise<void> {
    const transformLink = this.#link();
    const template = await this.#navigation.openModal(
      'settings/text-templates',
      {
        pageOrigin: this.#likelyGroup(),
        viewType: TextTemplateViewTypeEnum.list,
        excludeTabs: NO_DOCUMENTS,
        transform: true,
        transformLink,
      },
      MEDIUM,
    );
    if (!template) return;
    const text = this.#textOf(template, transformLink);
    this.#draft.change(({ text_templates }) => ({ text_templates: [...text_templates.filter(isInUse), text] }));
  }

  updateTextTemplate(index: number, content: string): void {
    this.#draft.change(({ text_templates: texts }) => ({
      text_templates: texts.with(index, { title: texts[index]!.title, content }),
    }));
  }

  remove(index: number): void {
    this.#draft.change(({ text_templates: texts }) => ({
      text_templates: texts.length > 1 ? texts.toSpliced(index, 1) : [emptyTextTemplate],
    }));
  }

  /** Editors register here, so that a save can wait for their picture uploads. */
  waitFor(pictures: () => Promise<unknown> | undefined, life: DestroyRef): void {
    this.#editors.add(pictures);
    life.onDestroy(() => this.#editors.delete(pictures));
  }

  /**
   * Resolves when texts and pictures are ready to be saved. Rejects if a text couldn't be filled in for the present
   * links.
   */
  async settled(): Promise<void> {
    await Promise.all([this.#fillAgain(), ...[...this.#editors].map(async (pictures) => pictures())]);
  }

  async #fillAgain(): Promise<void> {
    const link = this.#link();
    const here = keepAgency();
    for (const text of this.#draft.document().text_templates) {
      if (!text.template || this.#links.get(text) === link) continue;
      const isStored = this.#draft.stored()?.text_templates.includes(text);
      if (isStored && !this.#mayRefill()) continue;
      const { db_id, group_name } = text.template;
      const fill = async (): Promise<DocumentTextTemplate> => {
        const filled = this.#templates.getTextTemplateTransformed(db_id, link, group_name);
        return this.#textOf(await here(() => firstValueFrom(filled)), link);
      };
      if (isStored) this.#links.set(text, link);
      if (isStored && !this.#isRelinked()) {
        await this.#draft.read(this.#refill(text, link, fill), '');
        continue;
      }
      // The template of a stored text may have been deleted since.
      const filled = await (isStored ? this.#draft.read(fill(), 'text_template_get_error') : fill());
      if (link !== this.#link()) return;
      if (!filled) {
        // Saving tries again.
        this.#links.delete(text);
        continue;
      }
      this.#draft.change(({ text_templates }) => ({
        text_templates: text_templates.map((other) => (other === text ? filled : other)),
      }));
    }
  }

  /**
   * Whether texts of an opened draft can be filled in again: not if they may be on paper already, or if this user may not
   * read their lease or contract.
   */
  #mayRefill(): boolean {
    const { lease, contract } = this.#draft.document();
    const isReadable = (!lease && !contract) || this.#rights.readsAgreements();
    const { signing } = documentKinds[this.#draft.stored()!.document_type];
    return this.#draft.editLinksPermitted() && signing !== 'on_paper' && isReadable;
  }

  /** Whether the user has linked another record to the opened draft. */
  #isRelinked(): boolean {
    return Object.values(formerLinks(this.#draft.document(), this.#draft.stored()!)).some(Boolean);
  }

  /** Fills in a text of an opened draft, and makes the people signers whom it names now. */
  async #refill(text: DocumentTextTemplate, link: object, fill: () => Promise<DocumentTextTemplate>): Promise<void> {
    const people = await (await this.#records.searches())?.linkedPeople(this.#draft);
    // Records that name nobody may be hidden from this user.
    if (!people?.length) return;
    const filled = await fill();
    if (link !== this.#link()) return;
    this.#draft.follow((document) => withRefilled(document, text, filled, people));
    // The people who have joined or left are in the text already.
    this.#links.set(filled, this.#link());
  }

  #textOf({ db_id, group_name, title, body }: TextTemplate, link: object): DocumentTextTemplate {
    const text = { title, content: body, template: { db_id, group_name } };
    this.#links.set(text, link);
    return text;
  }

  #likelyGroup(): TextTemplateGroup {
    const { lease, contract, deal, property } = this.#draft.document();
    if (!lease && !contract && (deal || property)) return deal ? 'deal' : 'property';
    if (!this.#rights.readsAgreements()) return 'contact';
    return contract ? 'contract' : 'digital_real_estate';
  }
}
