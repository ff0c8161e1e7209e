import { wordsOf } from '#core/markup/words-of';
import { type Document, type DocumentTextTemplate, type LinkedPerson, toDocumentContact } from '../../document';
import { addContactDocument, withoutPeople } from '../document-links';

/** The fields without a value. */
const gapsIn = (text: string): string[] => text.match(/\{\{[^{}<>\n]+\}\}/g) ?? [];

/**
 * Replaces a text with `filled`, the same template filled in from today's records. The linked people whom only the new
 * text names become signers; contacts whom only the old one named leave. Returns the same document if the old text has
 * to stay, because the user may not read all records that it needs.
 */
export function withRefilled(
  document: Document,
  text: DocumentTextTemplate,
  filled: DocumentTextTemplate,
  linked: readonly LinkedPerson[],
): Document {
  const { contacts, lease, contract } = document;
  const text_templates = document.text_templates.map((one) => (one === text ? filled : one));
  const [before, after] = [document.text_templates, text_templates].map((texts) =>
    wordsOf(texts.map(({ content }) => content).join(' ')),
  ) as [string, string];

  const people = linked.map((person) => ({ person, ...toDocumentContact(person) }));
  const strangers = people.filter(({ db_id }) => !contacts.some((one) => String(one.db_id) === db_id));
  const joining = strangers.filter(({ name }) => after.includes(name) && !before.includes(name));
  // What is missing about new people, such as "{{CPF de Bia Sá}}", was never known.
  const isKnown = (gap: string): boolean => before.includes(gap) || joining.some(({ name }) => gap.includes(name));
  if (!gapsIn(after).every(isKnown)) return document;

  // Links bring no users of the agency.
  const others = contacts.filter(
    ({ db_id, contact_type }) => contact_type !== 'user' && !people.some((one) => one.db_id === String(db_id)),
  );
  // Without an agreement, templates take the others for customers: here, also a former owner of the home.
  if (!lease && !contract && strangers.length && others.some(({ name }) => after.includes(name))) return document;

  const leaving = others.filter(({ name }) => before.includes(name) && !after.includes(name));
  const rest = withoutPeople(
    document,
    leaving.map(({ db_id }) => String(db_id)),
  );
  return joining.reduce((all, { person }) => addContactDocument(all, person), { ...document, ...rest, text_templates });
}
