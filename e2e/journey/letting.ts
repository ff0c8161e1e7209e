/*
 * Stages that turn the won deal into a lease and a signed-for agreement. The lease wizard, left
 * open by the winning stage, is checked for the amounts of the deal and completed, then a document
 * is written from a template and sent to signature. The first sending only switches on the
 * signature service and starts its setup, so a second stage has to send the same document again.
 */
import type { Page } from '@playwright/test';
import { addMonths, firstOfMonth } from '#core/dates/day';
import { today } from '#core/dates/instant';
import * as documents from '#e2e/documents/steps';
import * as lease from '#e2e/leases/wizard-steps';
import { expect } from '#e2e/product';
import { save } from '#e2e/users/steps';
import { button, field, fill } from './steps.ts';

/** Starts the lease so far ahead that its first invoice is never created automatically during the walk. */
export async function writeLease(page: Page): Promise<void> {
  // The rent comes from the deal, not from the 3200 asked for the property.
  await expect(lease.field(page, 'Valor do aluguel')).toHaveValue('3.000,00');
  await lease.field(page, 'Início *').fill(lease.typed(firstOfMonth(addMonths(today('America/Sao_Paulo'), 1))));
  await lease.next(page);
  await expect(page.locator('next-invoice-box')).toContainText(/Total: R\$\s3\.000,00/);
  // Ten percent of 3.000,00 makes the fee of 300,00 that the next page must show.
  await expect(lease.field(page, 'Percentual').first()).toHaveValue('10');
  await lease.next(page);
  await expect(lease.field(page, 'Valor da taxa')).toHaveValue('300,00');
  // The key is added before going on, so that the lease knows where the owner's money goes.
  await addOwnersPixKey(page);
  await lease.next(page);
  // This way of finishing leads on to a new document for the lease, whose form the next stage
  // expects to find open.
  await button(page, 'Concluir e adicionar documento').click();
  await documents.answer(page, 'Sim');
  await expect(documents.form(page)).toContainText('Aluguel 1');
}

async function addOwnersPixKey(page: Page): Promise<void> {
  await button(page, /Pix ou conta/).click();
  const choice = page.locator('onlending-account-select');
  await button(choice, 'Chaves Pix: Adicionar').click();
  // Several dialogs are open at once, so the owner's is told apart by the contact fields in it.
  const owner = page.getByRole('dialog').filter({ has: page.locator('contact-fields') });
  await button(owner, 'Chaves Pix: Adicionar').click();
  await fill(owner, { Chave: '11144477735' });
  // The inner dialog is saved first; its key then appears in the choice already selected, and
  // saving the choice hands it to the lease.
  await save(owner);
  await expect(choice.getByRole('radio').first()).toBeChecked();
  await save(choice);
  await expect(page.locator('lease-beneficiary-item')).toContainText('11144477735');
}

export async function writeAgreement(page: Page): Promise<void> {
  const form = documents.form(page);
  await documents.choose(form, 'Tipo', 'Assinatura eletrônica');
  await fill(form, { 'Nome do documento *': 'Contrato de Tina' });
  await button(form, 'Usar um modelo de texto').click();
  // Only the beginning of the name is matched, since the button's text goes on after it.
  await button(page.locator('text-templates'), /^Contrato de locação residencial Criado/).click();
  // The template must be filled with the owner, the tenant, the rent and the agency, all typed in
  // earlier stages, in the order in which the text names them.
  await expect(form.locator('rich-editor')).toContainText(
    /Locadora: Olga Ribeiro, CPF 111\.444\.777-35.*Tina Moura.*3\.000,00.*sem garantia.*Ltda, CNPJ 11\.222\.333\/0001-81/s,
  );
  // Double braces left in the text would mean a field that was not filled in.
  await expect(form.locator('rich-editor')).not.toContainText('{{');
}

export async function sendToSignature(page: Page): Promise<void> {
  const form = documents.form(page);
  await form.locator('#next-btn').click();
  for (const name of ['Tina Moura', 'Olga Ribeiro']) {
    // The button can bear either of two names, so both are accepted for each signer.
    await button(form, /^(Adicionar pessoa|Signatários: Adicionar)/).click();
    await lease.pickContact(page, name);
  }
  await expect(documents.signers(page)).toHaveCount(2);
  await documents.conclude(page);
  await switchOnSignatures(page);
  await button(page, 'Confirmar e enviar').click();
  // The message says that the agency's safe is still being prepared, so the document hasn't gone
  // out yet; the stage ends here and the next one sends it again.
  await expect(page.getByRole('alertdialog')).toContainText('ainda está preparando o cofre');
  await button(page, 'OK').click();
  await expect(form).toHaveCount(0);
}

/** Sends the document again after the agency's safe was created. */
export async function sendAgain(page: Page): Promise<void> {
  // The locator finds no form yet; it is evaluated again once the document has been opened from
  // the list.
  const form = documents.form(page);
  await page.locator('#menu-documents').click();
  await documents.rows(page).getByText('Contrato de Tina').click();
  await expect(form).toContainText('escolha “Enviar para assinatura” de novo');
  // The first attempt is over, so the status has to be chosen again before the document can be
  // concluded and sent.
  await documents.choose(form, 'Situação', 'Enviar para assinatura');
  await form.locator('#next-btn').click();
  await documents.conclude(page);
  await button(page, 'Confirmar e enviar').click();
  await expect(field(form, 'Situação')).toHaveValue('Aguardando assinaturas');
  await save(form, 'Fechar');
}

/**
 * The service is offered in the middle of sending; after its form is saved, the caller goes on
 * with the confirmation.
 */
async function switchOnSignatures(page: Page): Promise<void> {
  await expect(page.getByRole('alertdialog')).toContainText('Ativar o D4Sign?');
  await documents.answer(page, 'Sim');
  const form = page.locator('integrations-form');
  await form.getByRole('switch').first().check();
  await form.locator('partner-key input').fill('a-key-of-the-walk');
  await save(form);
}
