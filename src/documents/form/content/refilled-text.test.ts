/*
 * Checks when withRefilled accepts a newly filled text and who signs afterwards. Each case starts
 * from a draft with Ana and Caio as contacts and swaps its only text.
 */
import { type Document, fillDocument } from '../../document';
import { addContactDocument } from '../document-links';
import { withRefilled } from './refilled-text';

const [ana, bia, caio] = ['Ana Sá', 'Bia Luz', 'Caio Reis'].map((name, i) => ({ db_id: i + 1, type: 'person', name }));
const lease = { db_id: '5', code: '5', title: '', source: '' };
/**
 * The draft has to hold this very object, because withRefilled finds the text to replace by
 * identity.
 */
const old = { title: 'Contrato', content: '<p>Ana Sá aluga a Caio Reis por 3.100</p>' };
/** Ana owns the home at first, then Bia. */
const draft = (more: Partial<Document> = {}): Document =>
  [ana!, caio!].reduce(addContactDocument, fillDocument({ lease, text_templates: [old], ...more }));

// Columns: case, draft, new content, linked people and the expected signers' ids, where undefined
// means that the old text stays. With a new owner the ids are 3, 2: Ana leaves, Caio keeps his
// place and Bia is added at the end.
it.each([
  ['with a new rent', draft(), 'Ana Sá aluga a Caio Reis por 3.400', [ana!, caio!], ['1', '3']],
  ['with a new owner, who signs', draft(), 'Bia Luz aluga a Caio Reis', [bia!, caio!], ['3', '2']],
  ['with a new owner, without a lease', draft({ lease: null }), 'Bia Luz vende', [bia!], ['2']],
  [
    'with what is missing about a new owner',
    draft(),
    'Bia Luz, {{CPF de Bia Luz}}, a Caio Reis',
    [bia!, caio!],
    ['3', '2'],
  ],
  ['not with new gaps', draft(), '{{locacao.partes}}', [ana!, caio!], undefined],
  ['not with a former owner as tenant', draft({ lease: null }), 'Bia Luz aluga a Ana Sá', [bia!], undefined],
  ['not with a former owner as visitor', draft({ lease: null }), 'Ana Sá visita', [bia!], undefined],
])('fills a text in again %s', (_, document, content, linked, signing) => {
  const after = withRefilled(document, old, { ...old, content }, linked);
  // Refusal returns the same object, not an equal copy, hence toBe.
  if (!signing) return expect(after).toBe(document);
  expect(after.text_templates).toEqual([{ ...old, content }]);
  expect(after.signers.map(({ contact_id }) => contact_id)).toEqual(signing);
});
