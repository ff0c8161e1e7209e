import type { TableColumn } from '#widgets/table/table-columns';
import type { ReportField } from '../../report';

const WIDE = /title|name|description|address|contact$|owners|email|features|location/;
const WIDTHS: Partial<Record<ReportField['value_type'], number>> = {
  currency: 152,
  date: 112,
  date_at_time: 188,
  birthday: 112,
  int: 96,
  number: 104,
  percentage: 104,
  link: 240,
};
/** The fields that identify a record, the best one first. */
const TITLES = ['title', 'name', 'description', 'address', 'contact', 'contact_name'];

/** The width and alignment of a field's column, and whether it is the title of a row on phones. */
export function columnLook(
  field: ReportField,
  all: readonly ReportField[],
): Pick<TableColumn<unknown>, 'name' | 'width' | 'align' | 'onPhone'> {
  const { name, value_type } = field;
  const title = TITLES.find((known) => all.some((other) => other.name === known));
  return {
    name,
    width:
      WIDTHS[value_type] ?? (name.endsWith('code') ? 96 : WIDE.test(name) ? 200 : name.endsWith('phone') ? 160 : 140),
    align: ['currency', 'int', 'number', 'percentage'].includes(value_type) ? 'end' : 'start',
    ...(name === title && { onPhone: 'title' }),
  };
}
