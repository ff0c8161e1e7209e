/*
 * Applies one change per case to the usual orders and checks the arrangement, the numbering and
 * the way through the stored format and back.
 */
import {
  type PropertyOrders,
  propertyOrdersOf,
  withDefault,
  withMoved,
  withOffered,
  withPropertyOrders,
} from './property-order';

/**
 * Writes the orders as "default | offered | not offered", by their values.
 */
const names = ({ default: first, active, inactive }: PropertyOrders): string =>
  [[first], active, inactive].map((list) => list.map((option) => option.value).join(' ')).join(' | ');
/**
 * Without site parameters the usual orders apply: created_at is the default, and the other four
 * are offered. The cases can share this value because each function returns new lists.
 */
const usual = propertyOrdersOf(undefined);

// The last case passes a copy from before the option was taken out, so it only works because
// options are matched by `value`.
it.each<[string, (orders: PropertyOrders) => PropertyOrders, string]>([
  [
    'moves among the offered ones',
    (orders) => withMoved(orders, 0, 2),
    'created_at | max_value min_area min_value max_area | ',
  ],
  [
    'takes one out',
    (orders) => withOffered(orders, orders.active[1]!, false),
    'created_at | min_value min_area max_area | max_value',
  ],
  [
    'never takes the default out',
    (orders) => withOffered(orders, orders.default, false),
    'created_at | min_value max_value min_area max_area | ',
  ],
  [
    'puts another one first',
    (orders) => withDefault(orders, orders.active[2]!),
    'min_area | created_at min_value max_value max_area | ',
  ],
  [
    'puts one first that was out',
    (orders) => withDefault(withOffered(orders, orders.active[0]!, false), orders.active[0]!),
    'min_value | created_at max_value min_area max_area | ',
  ],
])('%s', (_, change, expected) => {
  const changed = change(usual);
  const { property_order } = withPropertyOrders({ site_url_addition: 'x' }, changed) as {
    property_order: { position: number; default: boolean }[];
  };
  expect(names(changed)).toBe(expected);
  // Positions run on through the inactive orders too, without gaps.
  expect(property_order.map((option) => option.position)).toEqual([1, 2, 3, 4, 5]);
  expect(property_order.filter((option) => option.default)).toHaveLength(1);
  // Reading the stored list again must give the same three groups.
  expect(names(propertyOrdersOf({ property_order }))).toBe(expected);
});
