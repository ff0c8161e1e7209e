import { wordsOf } from '#core/markup/words-of';
import type { Dialogs } from '#core/dialogs/dialogs.service';

/** The fields of a template that no record has filled, such as "{{proprietario.nome}}". */
export const unfilledFields = (...texts: readonly string[]): string[] => [
  ...new Set(
    texts
      .join('\n')
      .match(/\{\{[^{}<>\n]+\}\}/g)
      ?.map(wordsOf),
  ),
];

/** Nobody is to read a bare field unless the sender has seen it and means it. */
export async function mayLeave(dialogs: Dialogs, ...texts: readonly string[]): Promise<boolean> {
  const list = unfilledFields(...texts);
  if (!list.length) return true;
  const goesBack = await dialogs.ask({
    title: 'template_fields_unfilled',
    message: 'template_fields_unfilled_text',
    list,
    yes: 'back_to_text',
    no: 'send_anyway',
  });
  return goesBack === false;
}
