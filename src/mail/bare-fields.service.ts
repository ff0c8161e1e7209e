import { inject, Injectable } from '@angular/core';
import { catchError, firstValueFrom, of } from 'rxjs';
import { ContactEditor } from '#contacts/inputs/contact-editor.service';
import { type DialogChoice, Dialogs } from '#core/dialogs/dialogs.service';
import { wordsOf } from '#core/markup/words-of';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { fieldsIn, fillFields } from './text-fields';
import type { BareField, TextRecord, TextTemplateTransformLink } from './text-template';
import { TextTemplateService } from './text-template.service';

export interface LeavingTexts {
  texts: readonly string[];
  link: TextTemplateTransformLink | undefined;
  /** False for plain texts, such as subjects and WhatsApp messages. */
  isMarkup?: (index: number) => boolean;
  /** For documents that will be signed: they can't be sent with unfilled fields. */
  signed?: boolean;
  /** Called with the texts after fields were filled in. */
  put: (texts: string[]) => void;
}

const SEND = 'send';
/** These fields depend on the day and on the sender, not on what was agreed. */
const OF_THE_MOMENT = /^hoje$|^corretor\./;

export interface OutdatedField {
  /** The translation key of its name. */
  label: string;
  was: string;
  now: string;
}

/** An incomplete record. `label` is its first missing field, where its form opens. */
interface Lacking {
  record: TextRecord;
  label: string;
}

const keyOf = ({ type, db_id }: TextRecord): string => `${type} ${db_id}`;
/** Whether the user can complete the record in a modal. */
const opens = ({ editable, type }: TextRecord): boolean => editable && type !== 'contract';

const valuesOf = (fields: readonly BareField[]): Record<string, string> =>
  Object.fromEntries(fields.flatMap(({ field, value }) => (value ? [[field, value]] : [])));

/** Warns of unfilled fields before a text is sent, and opens the records that lack the values. */
@Injectable({ providedIn: 'root' })
export class BareFields {
  readonly #templates = inject(TextTemplateService);
  readonly #contacts = inject(ContactEditor);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #words = inject(TranslateUtils);

  /**
   * Returns whether the texts may be sent. False after fields were filled in, so that the user reads them first.
   */
  async mayLeave({ texts, link = {}, isMarkup = () => true, signed = false, put }: LeavingTexts): Promise<boolean> {
    let now = texts;
    for (let names = fieldsIn(...now); names.length; names = fieldsIn(...now)) {
      const fields = await this.#read(names, link);
      const filled = now.map((text, i) => fillFields(text, valuesOf(fields), isMarkup(i)));
      if (fieldsIn(...filled).join() !== names.join()) {
        put((now = filled));
        continue;
      }
      const answer = await this.#ask(fields, signed);
      if (answer === SEND) return true;
      if (!answer || !(await this.#open(answer))) return false;
    }
    if (now === texts) return true;
    this.#notices.show('template_fields_filled');
    return false;
  }

  /** Reads the values of the unfilled fields of a text, as far as the linked records have them. */
  async valuesFor(text: string, link: TextTemplateTransformLink): Promise<Record<string, string>> {
    const names = fieldsIn(text);
    return names.length ? valuesOf(await this.#read(names, link)) : {};
  }

  /** Finds the values that a text still names although the linked records have newer ones. */
  async outdated(
    text: string,
    before: Readonly<Record<string, string>>,
    link: TextTemplateTransformLink,
  ): Promise<OutdatedField[]> {
    const names = Object.keys(before).filter((name) => !OF_THE_MOMENT.test(name));
    const words = wordsOf(text);
    const plain = (value: string): string => value.replace(/\s+/g, ' ').trim();
    const fields = names.length ? await this.#read(names, link) : [];
    return fields.flatMap(({ field, label, value }) => {
      const [was, now] = [plain(before[field]!), plain(value)];
      return now && now !== was && words.includes(was) ? { label, was, now } : [];
    });
  }

  #read(names: readonly string[], link: TextTemplateTransformLink): Promise<BareField[]> {
    const unknown = names.map((field) => ({ field, value: '', label: '' }));
    return firstValueFrom(this.#templates.getBareFields(names, link).pipe(catchError(() => of(unknown))));
  }

  /** Returns the record that the user wants to complete, `SEND` to send the text anyway, or undefined to edit the text. */
  async #ask(fields: readonly BareField[], signed: boolean): Promise<Lacking | typeof SEND | undefined> {
    const lines = this.#linesOf(fields);
    const choices: DialogChoice<Lacking | typeof SEND>[] = lines.flatMap(({ record, label = '', name }) =>
      record && opens(record) ? { value: { record, label }, name } : [],
    );
    const list = lines.filter(({ record }) => !record || !opens(record)).map(({ name }) => name);
    const text = {
      title: 'template_fields_unfilled',
      message: signed ? 'template_fields_unfilled_signed' : 'template_fields_unfilled_text',
      ...(list.length && { list }),
    };
    if (choices.length) {
      if (!signed) choices.push({ value: SEND, name: 'send_anyway' });
      return this.#dialogs.choose(
        { ...text, yes: signed ? 'fill_in' : 'continue', no: 'back_to_text' },
        choices,
        choices[0]!.value,
      );
    }
    if (signed) return void (await this.#dialogs.alert(text.title, text.message, { list }));
    return (await this.#dialogs.ask({ ...text, yes: 'back_to_text', no: 'send_anyway' })) === false ? SEND : undefined;
  }

  /** One line for each record with its missing fields, and one for each field that belongs to no record. */
  #linesOf(fields: readonly BareField[]): (Partial<Lacking> & { name: string })[] {
    const records = new Map(fields.flatMap(({ record }) => (record ? [[keyOf(record), record]] : [])));
    const bare = fields.filter(({ record }) => !record).map(({ field }) => ({ name: `{{${field}}}` }));
    const toLine = (record: TextRecord): Lacking & { name: string } => {
      const missing = fields.filter((field) => field.record && keyOf(field.record) === keyOf(record));
      const labels = missing.map(({ label }) => this.#words.getTranslation(label)).join(', ');
      return { record, label: missing[0]!.label, name: `${this.#nameOf(record)}: ${labels}` };
    };
    return [...[...records.values()].map(toLine), ...bare];
  }

  #nameOf({ type, name }: TextRecord): string {
    return type === 'property' || type === 'lease' || type === 'contract'
      ? `${this.#words.getTranslation(type)} ${name}`
      : name;
  }

  /** Returns whether the record was saved. */
  async #open({ record: { type, db_id, code }, label }: Lacking): Promise<boolean> {
    switch (type) {
      case 'property':
        return !!(await this.#navigation.openModal('property/edit', { dbId: db_id, code }, LARGE_FORM));
      case 'lease':
        return !!(await this.#navigation.openModal('LeaseFormComponent', { lease: { db_id, code } }, LARGE_FORM));
      case 'real_estate':
        return !!(await this.#navigation.openModal('real-estate-edit', {}, { ...LARGE_FORM, closeOnOutside: false }));
      case 'contract':
        return false;
      default: {
        const contact = await this.#contacts.read(code, db_id, type);
        const saved = contact && (await this.#contacts.edit(contact, label));
        return !!saved && saved !== 'close';
      }
    }
  }
}
