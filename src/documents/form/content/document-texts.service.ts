import { computed, type DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, firstValueFrom } from 'rxjs';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { keepAgency } from '#core/requests/keep-agency';
import { differ } from '#core/utils/differ';
import {
  type TextTemplate,
  type TextTemplateGroup,
  type TextTemplateTransformLink,
  TextTemplateViewTypeEnum,
} from '#mail/text-template';
import { TextTemplateService } from '#mail/text-template.service';
import { type DocumentTextTemplate, emptyTextTemplate } from '../../document';
import { DocumentRights } from '../../document-rights';
import { DocumentDraft } from '../document-draft.service';
import { isInUse } from '../document-rules';
import { transformLinkOf } from './template-links';

/** Groups of templates for messages and instructions, which are no documents. */
const NO_DOCUMENTS: readonly TextTemplateGroup[] = ['system', 'emails', 'whatsapp', 'ai', 'invoice'];
/** Debounce: one request per typed name. */
const PAUSE = 400;

/** The document's texts. Texts that the user hasn't edited are filled in again when links or the name change. */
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
  /** The template and links behind each text. Editing replaces the text object, so edited texts have no entry. */
  readonly #origins = new WeakMap<DocumentTextTemplate, { template: TextTemplate; link: object }>();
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
      const origin = this.#origins.get(text);
      if (!origin || origin.link === link) continue;
      const { db_id, group_name } = origin.template;
      const template = await here(() =>
        firstValueFrom(this.#templates.getTextTemplateTransformed(db_id, link, group_name)),
      );
      if (link !== this.#link()) return;
      const filled = this.#textOf(template, link);
      this.#draft.change(({ text_templates }) => ({
        text_templates: text_templates.map((other) => (other === text ? filled : other)),
      }));
    }
  }

  #textOf(template: TextTemplate, link: TextTemplateTransformLink): DocumentTextTemplate {
    const text = { title: template.title, content: template.body };
    this.#origins.set(text, { template, link });
    return text;
  }

  #likelyGroup(): TextTemplateGroup {
    const { lease, contract, deal, property } = this.#draft.document();
    if (!lease && !contract && (deal || property)) return deal ? 'deal' : 'property';
    if (!this.#rights.readsAgreements()) return 'contact';
    return contract ? 'contract' : 'digital_real_estate';
  }
}
