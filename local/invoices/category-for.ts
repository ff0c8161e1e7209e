import { foldAccents } from '#core/texts/fold-accents';
import { categoryRecords } from '#local/financial/categories';
import type { Services } from '#local/services';
import { inEnglish, inPortuguese } from '#local/settings/starting-words';

interface Category {
  category: string;
  subcategory: string;
}

/**
 * The category from the agency's settings; else the default one, even if renamed. Empty if the agency has removed it.
 */
export function categoryFor(
  services: Pick<Services, 'db'>,
  database: string,
  kind: 'revenue' | 'expense',
  category: string,
  subcategory: string,
  chosen?: { name: string; subcategory: string },
): Category {
  if (chosen) return { category: chosen.name, subcategory: chosen.subcategory };
  const [serving] = categoryRecords(services).all(database, { kind, serves: { has: `${category}/${subcategory}` } });
  if (serving) return { category: serving.name, subcategory: serving.subcategory };
  // The agency may have removed a default category and added it again with its default name, in either language.
  const usual = [inPortuguese, inEnglish].map((say) => ({ category: say(category), subcategory: say(subcategory) }));
  const isKept = (one: Category): boolean =>
    categoryRecords(services).count(database, {
      kind,
      name: foldAccents(one.category),
      subcategory: foldAccents(one.subcategory),
    }) > 0;
  return usual.find(isKept) ?? { category: '', subcategory: '' };
}
