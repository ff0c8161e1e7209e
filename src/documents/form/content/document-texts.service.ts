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
import { DocumentRights } from '../../document-rights';
import { DocumentDraft } from '../document-draft.service';
import { formerLinks } from '../document-links';
import { isInUse } from '../document-rules';
import { transformLinkOf } from './template-links';

/** Groups of templates for messages and instructions, which are no documents. */
const NO_DOCUMENTS: readonly TextTemplateGroup[] = ['system', 'emails', 'whatsapp', 'ai', 'invoice'];
/** Debounce: one request per typed name. */
const PAUSE = 400;

/**
 * The document's texts. Those that nobody has edited are filled in again when links or the name change. An opened draft
 * keeps its saved texts until the user links another record.
 */
@Injectable()
export class DocumentTexts {
  readonly #draft = inject(DocumentDraft);
  readonly #templates = inject(TextTemplateService);
  readonly #rights = inject(DocumentRights);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #link = computed(() => transformLinkOf(this.#draft.document()), {
    equal: (one, other) => !differ(one, other),
  });
  /** The links with which each text was filled in. Saved texts have none. */
  readonly #links = new WeakMap<DocumentTextTemplate, object>();
  /** The saved text that each text has replaced. */
  readonly #saved = new WeakMap<DocumentTextTemplate, DocumentTextTemplate>();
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
      const saved = this.#draft.stored()?.text_templates.includes(text) ? text : this.#saved.get(text);
      const { db_id, group_name } = text.template;
      const fill = async (): Promise<DocumentTextTemplate> => {
        const filled = this.#templates.getTextTemplateTransformed(db_id, link, group_name);
        return this.#textOf(await here(() => firstValueFrom(filled)), link);
      };
      let filled = saved;
      if (!saved) filled = await fill();
      // The template of a saved text may have been deleted since.
      else if (this.#isRelinked()) filled = await this.#draft.read(fill(), 'text_template_get_error');
      if (link !== this.#link()) return;
      if (!filled || filled === text) continue;
      if (saved) this.#saved.set(filled, saved);
      this.#draft.change(({ text_templates }) => ({
        text_templates: text_templates.map((other) => (other === text ? filled : other)),
      }));
    }
  }

  /**
   * Whether the user has linked another record to the opened draft. Not if the texts may be on paper already, or if this
   * user may not read their lease or contract.
   */
  #isRelinked(): boolean {
    const [document, stored] = [this.#draft.document(), this.#draft.stored()!];
    const isReadable = (!document.lease && !document.contract) || this.#rights.readsAgreements();
    return stored.status === 'draft' && isReadable && Object.values(formerLinks(document, stored)).some(Boolean);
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
