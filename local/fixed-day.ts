/**
 * The units of the services run on one day, or they would fail on some days of the year. Another one can be set:
 * `UNIT_DAY=2027-02-28 npm run unit:local`.
 */
const DAY = process.env['UNIT_DAY'] ?? '2027-03-10';
const RealDate = Date;

class ShiftedDate extends RealDate {
  static readonly ahead = RealDate.parse(`${DAY}T12:00:00-03:00`) - RealDate.now();

  constructor(...given: []) {
    super(...((given.length ? given : [ShiftedDate.now()]) as []));
  }

  static override now(): number {
    return RealDate.now() + ShiftedDate.ahead;
  }
}

// Files of units that run one after another share the global objects.
if (!('ahead' in Date)) globalThis.Date = ShiftedDate as unknown as DateConstructor;
