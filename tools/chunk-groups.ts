import { gzipSync } from 'node:zlib';

/** How many bytes of unneeded code a screen may load to save one request. */
const REQUEST = 3000;
/** The most bytes of unneeded code that a screen may load for the sake of others. */
const UNNEEDED = 14_000;
/** Sign-in, home and the menu count as much as this many screens, because all users wait for them. */
const FIRST = 20;

/** A file of the build. */
export interface Chunk {
  name: string;
  code: string;
  /** The files that it imports statically. */
  needs: string[];
  /** The files that it imports dynamically: screens and blocks. */
  asksFor: string[];
}

/** Files that are merged into one. */
export interface Group {
  names: string[];
  size: number;
  /** The screens and blocks that load it. */
  users: Set<string>;
  needs: Set<Group>;
  /** Imported dynamically by its name, so it can't be merged into another file. */
  alone: boolean;
}

interface Pair {
  a: Group;
  b: Group;
  /** How many bytes it is worth to merge them, all screens together. */
  gain: number;
}

interface Merge extends Pair {
  /** The two groups and all that they need. */
  below: Set<Group>;
  /** How many unneeded bytes each of their users would load. */
  added: Map<string, number>;
}

/**
 * Again and again merges the two groups that gain most. This depends only on sizes and on who loads what, because the
 * names of the files change with each build.
 */
export function groupChunks(chunks: Map<string, Chunk>, main: string): Map<string, Group> {
  const screens = new Set([...chunks.values()].flatMap(({ asksFor }) => asksFor));
  const groups = new Map(
    [...chunks.values()].map(({ name, code }): [string, Group] => {
      const alone = name === main || screens.has(name);
      return [name, { names: [name], size: gzipSync(code).length, users: new Set(), needs: new Set(), alone }];
    }),
  );
  for (const [name, { needs }] of groups) for (const one of chunks.get(name)!.needs) needs.add(groups.get(one)!);
  for (const screen of screens) for (const group of allBelow(groups.get(screen)!)) group.users.add(screen);

  const merging = new Merging(groups.values(), weighScreens(groups, screens, chunks.get(main)!));
  for (let merge = merging.findBest(); merge; merge = merging.findBest()) {
    merging.apply(merge);
    for (const name of merge.b.names) groups.set(name, merge.a);
  }
  return groups;
}

/** Large screens count more than small ones, because their users wait longest. */
function weighScreens(groups: Map<string, Group>, screens: Set<string>, main: Chunk): Map<string, number> {
  const sizes = new Map([...screens].map((name) => [name, 0]));
  for (const [name, { users, size }] of groups)
    if (name !== main.name) for (const user of users) sizes.set(user, sizes.get(user)! + size);
  const usual = [...sizes.values()].reduce((sum, size) => sum + size, 0) / sizes.size;
  const first = new Set(main.asksFor);
  return new Map([...sizes].map(([name, size]) => [name, first.has(name) ? FIRST : (size / usual) ** 1.5]));
}

class Merging {
  readonly #groups: Set<Group>;
  readonly #weights: Map<string, number>;
  /** How many unneeded bytes each screen loads. */
  readonly #unneeded = new Map<string, number>();
  /** Those that may be worth it, with the most that they can gain. */
  #pairs: Pair[] = [];

  constructor(groups: Iterable<Group>, weights: Map<string, number>) {
    this.#groups = new Set(groups);
    this.#weights = weights;
    this.#pair(this.#groups);
  }

  findBest(): Merge | undefined {
    let best: Merge | undefined;
    for (const pair of this.#pairs.sort((one, other) => other.gain - one.gain)) {
      if (best && pair.gain <= best.gain) break;
      const merge = this.#weigh(pair);
      pair.gain = this.#isAllowed(merge) ? merge.gain : 0;
      if (pair.gain > (best?.gain ?? 0)) best = merge;
    }
    return best;
  }

  /** Merges the second group into the first. */
  apply({ a, b, below, added }: Merge): void {
    const changed = new Set([a]);
    for (const [user, bytes] of added) {
      this.#unneeded.set(user, (this.#unneeded.get(user) ?? 0) + bytes);
      for (const group of below) {
        if (group.users.has(user)) continue;
        group.users.add(user);
        changed.add(group);
      }
    }
    a.names.push(...b.names);
    a.size += b.size;
    for (const group of b.needs) a.needs.add(group);
    this.#groups.delete(b);
    for (const { needs } of this.#groups) if (needs.delete(b)) needs.add(a);
    a.needs.delete(a);
    changed.delete(b);
    const isCurrent = (group: Group): boolean => group !== b && !changed.has(group);
    this.#pairs = this.#pairs.filter((pair) => pair.gain > 0 && isCurrent(pair.a) && isCurrent(pair.b));
    this.#pair(changed);
  }

  /** Pairs these groups with all others. */
  #pair(some: Set<Group>): void {
    const others = new Set([...this.#groups].filter(({ alone }) => !alone));
    for (const a of some) {
      if (!others.delete(a)) continue;
      for (const b of others) {
        const gain = this.#mostGain(a, b);
        if (gain > 0) this.#pairs.push({ a, b, gain });
      }
    }
  }

  /** The gain without regard to the groups that the two need. */
  #mostGain(a: Group, b: Group): number {
    let gain = 0;
    for (const user of a.users) gain += this.#weights.get(user)! * (b.users.has(user) ? REQUEST : -b.size);
    for (const user of b.users) if (!a.users.has(user)) gain -= this.#weights.get(user)! * a.size;
    return gain;
  }

  #weigh({ a, b }: Pair): Merge {
    const below = new Set([...allBelow(a), ...allBelow(b)]);
    const added = new Map<string, number>();
    let gain = 0;
    for (const user of new Set([...a.users, ...b.users])) {
      let bytes = 0;
      for (const group of below) if (!group.users.has(user)) bytes += group.size;
      added.set(user, bytes);
      gain += this.#weights.get(user)! * ((a.users.has(user) && b.users.has(user) ? REQUEST : 0) - bytes);
    }
    return { a, b, gain, below, added };
  }

  #isAllowed({ a, b, below, added }: Merge): boolean {
    for (const [user, bytes] of added) if (bytes && (this.#unneeded.get(user) ?? 0) + bytes > UNNEEDED) return false;
    // A group between the two would import the merged one, and be imported by it.
    const others = [...below].filter((group) => group !== a && group !== b);
    return !others.some((group) => [...allBelow(group)].some((one) => one === a || one === b));
  }
}

export function allFrom<T>(start: T, next: (one: T) => Iterable<T>, found = new Set<T>()): Set<T> {
  if (found.has(start)) return found;
  found.add(start);
  for (const one of next(start)) allFrom(one, next, found);
  return found;
}

const allBelow = (group: Group): Set<Group> => allFrom(group, ({ needs }) => needs);
