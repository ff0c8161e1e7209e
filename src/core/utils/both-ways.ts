type BothWays<T extends Record<string, number>> = T & { readonly [Name in keyof T as T[Name]]: Name };

/** Maps names to numbers and numbers to names: records store the names, screens pass the numbers. */
export function bothWays<const T extends Record<string, number>>(numbers: T): BothWays<T> {
  return {
    ...numbers,
    ...Object.fromEntries(Object.entries(numbers).map(([name, number]) => [number, name])),
  } as BothWays<T>;
}
