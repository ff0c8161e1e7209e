/**
 * Lists the fields of a record type, as in `fieldNames<Exclude<keyof Lease, RuledField>>({ status: true, … })`. An
 * array could miss one; this doesn't compile until all are there.
 */
export const fieldNames = <Name extends string>(fields: Readonly<Record<Name, true>>): Name[] =>
  Object.keys(fields) as Name[];
