import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { toQueryText } from '#core/requests/query-text';
import { failWith } from '#core/requests/request-error';
import { RequestService } from '#core/requests/request.service';
import {
  fillTextTemplate,
  type TextTemplate,
  type TextTemplateFieldGroups,
  type TextTemplateGroup,
  type TextTemplateGroupLists,
  type TextTemplateListReply,
  type TextTemplateSearchReply,
  type TextTemplateTransformLink,
} from './text-template';

/** The agency's text templates. Requests fail with a translation key. */
@Injectable({ providedIn: 'root' })
export class TextTemplateService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getTextTemplates(
    cursor: string,
    page: number | null | undefined,
    group: TextTemplateGroup,
  ): Observable<TextTemplateListReply> {
    return this.#get<TextTemplateListReply>(
      '/text-templates',
      { ...(cursor && { cursor }), ...(page && { page }), group },
      'text_templates_get_error',
    ).pipe(
      map(({ text_templates, ...reply }) => {
        const groups = Object.entries(text_templates ?? {}).map(([name, lists]) => [name, fillLists(lists)]);
        return { ...reply, text_templates: Object.fromEntries(groups) as TextTemplateListReply['text_templates'] };
      }),
    );
  }

  /** Searches all groups that the user may see. */
  getTextTemplatesFromSearch(text: string, cursor: string): Observable<TextTemplateSearchReply> {
    return this.#get<TextTemplateSearchReply>(
      '/text-templates/search',
      { search_text: text, ...(cursor && { cursor }) },
      'text_templates_get_error',
    ).pipe(map((reply) => ({ ...reply, text_templates: (reply.text_templates ?? []).map(fillTextTemplate) })));
  }

  getTextTemplate(id: string): Observable<TextTemplate> {
    return this.#get<Partial<TextTemplate>>(one(id), {}, 'text_template_get_error').pipe(map(fillTextTemplate));
  }

  /** Returns the template with its fields filled in from the linked records. */
  getTextTemplateTransformed(
    id: string,
    transform_link: TextTemplateTransformLink,
    group: TextTemplateGroup,
  ): Observable<TextTemplate> {
    return this.#post(`${one(id)}/transformed`, { transform_link, group }, 'text_template_get_error');
  }

  deleteTextTemplate(id: string): Observable<unknown> {
    return this.#requests.new_delete(this.#api.apiUrl() + one(id)).pipe(failWith('text_template_delete_error'));
  }

  getTextTemplateFields(group: TextTemplateGroup): Observable<TextTemplateFieldGroups> {
    return this.#get('/text-template-fields', { group }, 'text_template_fields_get_error');
  }

  insertTextTemplate(text_template: TextTemplate): Observable<unknown> {
    return this.#post('/text-templates', { text_template }, 'text_template_save_error');
  }

  saveTextTemplate(text_template: TextTemplate): Observable<unknown> {
    return this.#post(one(text_template.db_id), { text_template }, 'text_template_save_error');
  }

  /** Discards the agency's changes to a template of the product. */
  restoreDefaultTextTemplate({ db_id }: Pick<TextTemplate, 'db_id'>): Observable<unknown> {
    return this.#post(`${one(db_id)}/restore`, {}, 'text_template_restore_error');
  }

  #get<T>(path: string, query: Record<string, string | number>, failure: string): Observable<T> {
    return this.#requests.read<T>(this.#api.apiUrl() + path, toQueryText(query)).pipe(failWith(failure));
  }

  #post<T>(path: string, body: object, failure: string): Observable<T> {
    return this.#requests.new_post<T>(this.#api.apiUrl() + path, JSON.stringify(body)).pipe(failWith(failure));
  }
}

const one = (id: string): string => `/text-template/${encodeURIComponent(id)}`;

function fillLists({ templates, shared_templates }: Partial<TextTemplateGroupLists>): TextTemplateGroupLists {
  return {
    templates: (templates ?? []).map(fillTextTemplate),
    shared_templates: (shared_templates ?? []).map(fillTextTemplate),
  };
}
