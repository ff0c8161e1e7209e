/*
 * Runs the whole walk as a single test on one page, with each stage as a named step. The stages
 * share the records of one new agency, so they can't run alone or in another order. Before the
 * first page opens, the test may wait for the month to change.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { addMonths, firstOfMonth } from '#core/dates/day';
import { instantOf, today } from '#core/dates/instant';
import { test } from '#e2e/product';
import { addPhoto, nameTheAgency, registerOwner, registerProperty, signUp } from './beginning.ts';
import { lookAtEmptyBoard, makeProposal, openDeal, planVisit, takeLead, win } from './dealing.ts';
import { sendAgain, sendToSignature, writeAgreement, writeLease } from './letting.ts';
import { findFiguresInReport, findFiguresOnHome, generateInvoice, passRentOn, payInvoice, reconcile } from './money.ts';

const ZONE = 'America/Sao_Paulo';
const PATIENCE = 8 * 60_000;

/**
 * The order counts: a stage relies on the records of those before it and often on the page they
 * left open.
 */
const STAGES = [
  signUp,
  nameTheAgency,
  registerOwner,
  registerProperty,
  addPhoto,
  lookAtEmptyBoard,
  takeLead,
  openDeal,
  planVisit,
  makeProposal,
  win,
  writeLease,
  writeAgreement,
  sendToSignature,
  sendAgain,
  generateInvoice,
  payInvoice,
  passRentOn,
  reconcile,
  findFiguresOnHome,
  findFiguresInReport,
];

// Fail early if a single action hangs.
test.use({ homeCards: true, actionTimeout: 30_000 });

/** Home and the cash book show a single month, so wait for the next one in the last minutes of a month. */
function untilItFitsOneMonth(): number {
  // Counts the milliseconds to the first midnight of next month in the given zone. With five
  // minutes left, 300,000 is below the 480,000 of PATIENCE, so the test waits; with ten minutes
  // left it starts at once.
  const left = instantOf(firstOfMonth(addMonths(today(ZONE), 1)), '00:00', ZONE).getTime() - Date.now();
  return left < PATIENCE ? left : 0;
}

test('a new agency gets from no records to its first rent, and all pages show the same amounts', async ({
  page,
  product,
}) => {
  const wait = untilItFitsOneMonth();
  // The wait is added to the limit, so it takes no time from the walk.
  test.setTimeout(wait + PATIENCE);
  await pause(wait);
  await page.goto(product.address);
  for (const stage of STAGES) await test.step(stage.name, () => stage(page));
});
