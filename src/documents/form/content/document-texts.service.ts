import { computed, type DestroyRef, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { debounceTime, firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { keepAgency } from '#core/requests/keep-agency';
import { differ } from '#core/utils/differ';
import { BareFields, type OutdatedField } from '#mail/bare-fields.service';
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
/** Longer values, such as the parties' introductions, aren't compared side by side. */
const LONGEST = 80;

/** The document's texts. Texts that the user hasn't edited are filled in again when links or the name change. */
@Injectable()
export class DocumentTexts {
  readonly #draft = inject(DocumentDraft);
  readonly #templates = inject(TextTemplateService);
  readonly #bareFields = inject(BareFields);
  readonly #rights = inject(DocumentRights);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #words = inject(TranslateUtils);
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
    const text = await this.#draft.read(this.#textOf(template, transformLink), 'text_template_get_error');
    if (!text) return;
    this.#draft.change(({ text_templates }) => ({ text_templates: [...text_templates.filter(isInUse), text] }));
  }

  updateTextTemplate(index: number, content: string): void {
    this.#draft.change(({ text_templates: texts }) => {
      const { title, filled } = texts[index]!;
      return {
        text_templates: texts.with(index, { title, content, ...(filled && { filled: { ...filled, edited: true } }) }),
      };
    });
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

  /**
   * Asks the user about values that have changed since the text was written, and about template fields that are still
   * empty. False if the user doesn't want to send the document yet.
   */
  async mayLeave(): Promise<boolean> {
    if (!(await this.#holds())) return false;
    const put = (filled: string[]): void => {
      const follow = (text: DocumentTextTemplate, content: string): DocumentTextTemplate => {
        if (content === text.content) return text;
        const [next, origin] = [{ ...text, content }, this.#origins.get(text)];
        if (origin) this.#origins.set(next, origin);
        return next;
      };
      this.#draft.change(({ text_templates }) => ({
        text_templates: text_templates.map((text, i) => follow(text, filled[i]!)),
      }));
    };
    const texts = this.#draft.document().text_templates.map(({ content }) => content);
    return this.#bareFields.mayLeave({ texts, link: this.#link(), signed: true, put });
  }

  /** Whether the texts may be sent with the values that they name. */
  async #holds(): Promise<boolean> {
    const link = this.#link();
    const outdated = new Map<DocumentTextTemplate, OutdatedField[]>();
    for (const text of this.#draft.document().text_templates) {
      const fields = text.filled ? await this.#bareFields.outdated(text.content, text.filled.values, link) : [];
      if (fields.length) outdated.set(text, fields);
    }
    if (!outdated.size) return true;
    const lines = [...outdated.values()].flat().map(({ label, was, now }) => {
      const name = this.#words.getTranslation(label);
      const isLong = Math.max(was.length, now.length) > LONGEST;
      return isLong ? name : this.#words.getTranslation('document_outdated_line', { name, was, now });
    });
    const untouched = [...outdated.keys()].filter(({ filled }) => !filled!.edited);
    const answer = await this.#dialogs.ask({
      title: 'document_outdated',
      message: untouched.length ? 'document_outdated_text' : 'document_outdated_edited_text',
      list: [...new Set(lines)],
      yes: untouched.length ? 'document_update_text' : 'back_to_text',
      no: 'send_anyway',
    });
    if (answer && untouched.length) {
      for (const text of untouched) await this.#replace(text, text.filled!, link);
      this.#notices.show('document_text_updated');
    }
    return answer === false;
  }

  async #fillAgain(): Promise<void> {
    const link = this.#link();
    const here = keepAgency();
    for (const text of this.#draft.document().text_templates) {
      const origin = this.#origins.get(text);
      if (!origin || origin.link === link) continue;
      await here(() => this.#replace(text, origin.template, link));
      if (link !== this.#link()) return;
    }
  }

  /** Fills the text's template in again, unless the links have changed meanwhile. */
  async #replace(
    text: DocumentTextTemplate,
    { db_id, group_name }: Pick<TextTemplate, 'db_id' | 'group_name'>,
    link: TextTemplateTransformLink,
  ): Promise<void> {
    const template = await firstValueFrom(this.#templates.getTextTemplateTransformed(db_id, link, group_name));
    const filled = await this.#textOf(template, link);
    if (link !== this.#link()) return;
    this.#draft.change(({ text_templates }) => ({
      text_templates: text_templates.map((other) => (other === text ? filled : other)),
    }));
  }

  async #textOf(template: TextTemplate, link: TextTemplateTransformLink): Promise<DocumentTextTemplate> {
    const { db_id, group_name, title, body: content } = template;
    const { body } = await firstValueFrom(this.#templates.getTextTemplate(db_id));
    const values = await this.#bareFields.valuesFor(body, link);
    const text = { title, content, filled: { db_id, group_name, values, edited: false } };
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
