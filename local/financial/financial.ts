/*
 * Hooks the money features into the local server. Registering adds the bank list, then asks for
 * the ledger before the categories, accounts, landlords and other parts are set up. A recurring
 * job goes through the databases and moves the money that has come due: landlord payouts first,
 * then bills.
 */
import type { LocalArea } from '#local/services';
import { registerAccounts } from './accounts.ts';
import { registerAttachments } from './attachments.ts';
import { banks } from './banks.ts';
import { registerCategories } from './categories.ts';
import { registerConciliation } from './conciliation/conciliation.ts';
import { bookDeals } from './deal-commissions.ts';
import { writeDemoFinances } from './demo/demo-financial.ts';
import { payDueBills } from './due-bills.ts';
import { ledgerOf } from './ledger.ts';
import { sendDuePayouts } from './landlords/due-payouts.ts';
import { registerLandlords } from './landlords/landlords.ts';
import { registerTransactions } from './transactions.ts';

export const financial: LocalArea = {
  register(services) {
    services.api.get('/banks', {}, () => banks);
    ledgerOf(services);
    registerCategories(services);
    registerAccounts(services);
    registerTransactions(services);
    registerAttachments(services);
    registerLandlords(services);
    registerConciliation(services);
    bookDeals(services);
  },

  everyMinute(services) {
    // Each parameters document stands for one database, and its id is the database name that both
    // calls expect.
    for (const { id } of services.documents.find('parameters')) {
      sendDuePayouts(services, id);
      payDueBills(services, id);
    }
  },
  demo: writeDemoFinances,
};
