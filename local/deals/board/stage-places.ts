interface Placed {
  db_id: number;
  position: number;
}

/**
 * Puts a stage at a place, from 1, and moves the others out of its way: gives the new positions of
 * all that change. A new stage simply takes a place that is free, since a form stores several at once
 * and they arrive in any order.
 */
export function placeStage(stages: readonly Placed[], id: number, position: number, isNew = false): Placed[] {
  const before = new Map(stages.map((stage) => [stage.db_id, stage.position]));
  if (before.get(id) === position && !isNew) return [];
  const others = stages.filter((stage) => stage.db_id !== id).toSorted((a, b) => a.position - b.position);
  const placed = { db_id: id, position };
  if (isNew && position >= 1 && others.every((stage) => stage.position !== position)) return [placed];
  const order = others.toSpliced(Math.max(position, 1) - 1, 0, placed);
  return order
    .map(({ db_id }, i) => ({ db_id, position: i + 1 }))
    .filter((stage) => before.get(stage.db_id) !== stage.position);
}
