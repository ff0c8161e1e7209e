/*
 * Saves two example deal filters on the sales board in the name of the agency's administrator. The
 * board comes from the demo book, so the pipelines have to be written first.
 */
import type { DealFilterCondition } from '#deals/deal-filter';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import type { Services } from '#local/services';
import { dealFilters } from '../board/deal-filters.ts';
import type { DemoPipeline } from './demo-pipelines.ts';

/**
 * The three conditions both filters begin with; just the status differs. A filter adds its own
 * condition after them.
 */
const everybodys = (status: string): DealFilterCondition[] => [
  { field: 'type_of_deal', condition: 'equal', value: 'all', value_type: 'select' },
  { field: 'users', condition: 'all_users', value: '', value_type: 'all' },
  { field: 'others', condition: 'equal', value: status, value_type: 'select' },
];

/** Two saved filters of the administrator: one shared, one private. */
export function writeDemoFilters(services: Services, { database, administrator }: DemoAgency, book: DemoBook): void {
  // Fields shared by both records. They are spread first, so the entries below add to them.
  const own = { group: book.find<DemoPipeline>('pipeline', 'sales').group.db_id, by: administrator };
  dealFilters(services).insert(database, {
    ...own,
    name: 'A partir de R$ 1 milhão',
    private: false,
    filters: [
      ...everybodys('all'),
      { field: 'value', condition: 'greater_equal', value: 1_000_000, value_type: 'currency' },
    ],
  });
  dealFilters(services).insert(database, {
    ...own,
    name: 'Ganhos neste ano',
    private: true,
    filters: [...everybodys('win'), { field: 'date_close', condition: 'current_year', value: '', value_type: 'date' }],
  });
}
