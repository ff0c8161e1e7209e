/*
 * Connects text templates to the revision history, telling it how to name, show and restore one.
 */
import type { Services } from '#local/services';
import { keepRevision, registerRevisedRecords } from '#local/timeline/revisions';
import { shownTemplate, type StoredTemplate, storeTemplate, textTemplate } from './text-templates.ts';

export function registerTemplateRevisions(services: Services): void {
  registerRevisedRecords<StoredTemplate>(services, 'text_template', {
    title: (template) => template.title,
    columns: ({ title, group_name }) => ({ name: title, type: `text_template_group_${group_name}` }),
    show: (_, template) => shownTemplate(services, template),
    restore: ({ database, user }, state) => {
      // Has to be read before `storeTemplate` replaces it. The restore is then kept as a revision
      // of its own, from this state to the restored one, under the user who asked.
      const before = textTemplate(services, database, state.code);
      storeTemplate(services, database, state);
      keepRevision(services, database, { kind: 'text_template', id: state.code, before, after: state, by: user.uid });
      return { type: 'text_template', details: { db_key: state.code } };
    },
  });
}
