import { foldAccents } from '#core/texts/fold-accents';
import { categoryRecords } from '#local/financial/categories';
import type { Services } from '#local/services';

interface Category {
  category: string;
  subcategory: string;
}

/** The category that the agency's settings name or, where it still has it, the usual one. */
export function categoryFor(
  services: Pick<Services, 'db'>,
  database: string,
  kind: 'revenue' | 'expense',
  category: string,
  subcategory: string,
  chosen?: { name: string; subcategory: string },
): Category {
  if (chosen) return { category: chosen.name, subcategory: chosen.subcategory };
  const known = categoryRecords(services).count(database, {
    kind,
    name: foldAccents(category),
    subcategory: foldAccents(subcategory),
  });
  return known ? { category, subcategory } : { category: '', subcategory: '' };
}
