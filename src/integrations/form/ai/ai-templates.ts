import { map, type Observable } from 'rxjs';
import type { TextTemplate } from '#mail/text-template';
import type { TextTemplateService } from '#mail/text-template.service';

/** The user's own text templates, followed by those that colleagues share. */
export function aiTemplates(service: TextTemplateService): Observable<TextTemplate[]> {
  return service
    .getTextTemplates('', null, 'ai')
    .pipe(map(({ text_templates: { ai } }) => (ai ? [...ai.templates, ...ai.shared_templates] : [])));
}
