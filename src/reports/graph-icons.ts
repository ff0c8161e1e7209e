/*
 * Pairs each graph type with an icon name; the Record type rejects gaps.
 */
import type { GraphType } from './report';

export const graphIcons: Record<GraphType, string> = {
  pizza: 'donut_large',
  column: 'bar_chart',
  bar: 'align_horizontal_left',
  line: 'show_chart',
  combined: 'stacked_bar_chart',
  bar_and_line: 'waterfall_chart',
};
