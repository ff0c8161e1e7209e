/*
 * Lays out a simple contract page as rows of text, stores it as a PDF and returns the file entry
 * for a document. The agency and title come first, then the parties, the text, the written date
 * and a place to sign for each party.
 */
import type { Day } from '#core/dates/day';
import type { DocumentFile } from '#documents/document';
import { plainPdf } from '#local/files/plain-pdf';
import type { Services } from '#local/services';
import { checkedFile } from '../document-files.ts';

export interface Paper {
  /** The file's name, without its ending. */
  name: string;
  title: string;
  agency: string;
  /**
   * Printed twice: below the title and under the lines for signing.
   */
  parties: readonly string[];
  day: Day;
  lines: readonly string[];
}

const MONTHS = [
  'janeiro',
  'fevereiro',
  'março',
  'abril',
  'maio',
  'junho',
  'julho',
  'agosto',
  'setembro',
  'outubro',
  'novembro',
  'dezembro',
];

/**
 * Number drops leading zeros and months count from 1, so 2024-03-05 becomes "5 de março de 2024".
 */
function written(day: Day): string {
  const [year, month, date] = day.split('-').map(Number) as [number, number, number];
  return `${date} de ${MONTHS[month - 1]} de ${year}`;
}

/** Writes the document as a PDF into the file store. */
export function putPaper(
  services: Pick<Services, 'files'>,
  database: string,
  { name, title, agency, parties, day, lines }: Paper,
): DocumentFile {
  const content = plainPdf([
    [{ text: agency, x: 0, bold: true }],
    [],
    [{ text: title, x: 0, bold: true, size: 16 }],
    [],
    ...parties.map((party) => [{ text: party, x: 0 }]),
    [],
    ...lines.map((line) => [{ text: line, x: 0 }]),
    [],
    [{ text: written(day), x: 0 }],
    ...parties.flatMap((party) => [[], [], [{ text: '_'.repeat(42), x: 0 }], [{ text: party, x: 0 }]]),
  ]);
  // The random name keeps papers with the same title apart.
  const url = services.files.put(`documents/${database}/${crypto.randomUUID()}.pdf`, 'application/pdf', content);
  // Reads the file back through its address to add size and fingerprint, so it must be stored
  // before this call.
  return checkedFile(services, { name: `${name}.pdf`, url, file_type: 'application/pdf' }, 'attach_file');
}
