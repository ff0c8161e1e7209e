interface Placed {
  db_id: number;
  position: number;
}

/**
 * Moves a stage to a position, counted from 1, and returns all stages whose position changes. A new stage takes its
 * position without moving others if it is free: a form saves several new stages at once, and they arrive in any order.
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
