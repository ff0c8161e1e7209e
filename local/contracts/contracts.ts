/*
 * Connects contracts to the rest of the local server: routes for clients, a job for every minute
 * and the demo data. Routes find the stored contract first, hand changes to the saving functions
 * and answer with its id and code, while reading goes through a view. Prices are readjusted before
 * anything is read, so that clients and new invoices get the current ones.
 */
import type { Contract } from '#contracts/contract';
import { makesClients } from '#local/contacts/new-clients';
import { refuse } from '#local/refusal';
import { holdEarlierSales } from '#local/homes/sold-homes';
import type { Call } from '#local/rest/api';
import { refuseField } from '#local/rest/shapes';
import type { LocalArea } from '#local/services';
import { listContracts } from './contract-lists.ts';
import { contractRecords, type StoredContract } from './contract-records.ts';
import { changeContract, createContract, removeContract } from './contract-saving.ts';
import { ContractView } from './contract-view.ts';
import { registerHookHandlers } from './hook-handlers.ts';
import { writeDemoContracts } from './demo/demo-contracts.ts';
import { writeDemoRepresentatives } from './demo/demo-representatives.ts';
import { endContracts } from './contract-ends.ts';
import { withDueInvoices, writeDueContractInvoices } from './contract-invoices.ts';
import { readjustContracts } from './contract-readjustment.ts';

const AREA = { area: 'lease_management' } as const;

export const contracts: LocalArea = {
  register(services) {
    const { api } = services;
    const records = contractRecords(services);
    // Tells which contacts a contract refers to, by their ids.
    makesClients(services, records, ({ contacts }) => contacts.map(({ id }) => id));
    // A code in the path goes before an id. When neither finds a contract the call ends with 404,
    // so handlers can rely on having one.
    const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredContract =>
      (params['code'] ? records.byCode(database, params['code']) : records.get(database, params['id'] ?? '')) ??
      refuse(404, 'Contract not found');
    const answer = ({ db_id, code }: StoredContract): object => ({ db_id: String(db_id), code });

    // The list shows no invoices, so it needn't wait until due ones are generated.
    api.get('/contracts', AREA, (call) => {
      readjustContracts(services, call.database);
      return listContracts(services, call);
    });
    api.get('/contract/code/:code', AREA, (call) => {
      readjustContracts(services, call.database);
      // found runs after the readjustment and so reads the record as that left it. Invoices that
      // are due are then written before the contract is shown.
      return new ContractView(services, call).whole(withDueInvoices(services, call.database, found(call)));
    });
    api.post<Partial<Contract>>('/contracts', AREA, (call) => answer(createContract(services, call, call.body)));
    api.post<Partial<Contract>>('/contract/code/:code', AREA, (call) =>
      answer(changeContract(services, call, found(call), call.body)),
    );
    api.post<Partial<Contract>>('/contract/code/:code/checklist', AREA, (call) => {
      const contract = found(call);
      const steps = call.body.checklist ?? refuseField('checklist');
      // Only the names of checked steps are taken from the client. Unknown names have no effect,
      // and a stored step that isn't sent becomes unchecked.
      const done = new Set(steps.filter((step) => step.checked).map((step) => step.name));
      const checklist = contract.checklist.map((step) => ({ ...step, checked: done.has(step.name) }));
      return answer(records.update(call.database, contract.db_id, { checklist })!);
    });
    api.delete('/contract/:id', { ...AREA, needs: 'read_write' }, (call) => {
      removeContract(services, call, found(call));
      return {};
    });

    registerHookHandlers(services);
    holdEarlierSales(services);
  },

  everyMinute(services) {
    // The id of each parameters document serves as the name of an agency's database.
    for (const { id } of services.documents.find('parameters')) {
      writeDueContractInvoices(services, id);
      endContracts(services, id);
    }
  },
  demo(services, agency, book) {
    writeDemoContracts(services, agency, book);
    writeDemoRepresentatives(services, agency.database);
  },
};
