export interface PdfText {
  text: string;
  x: number;
  /** Aligns the end of the text with x. */
  right?: boolean;
  bold?: boolean;
  size?: number;
  /** Shrinks the text to fit on one line instead of wrapping it, for codes that are copied. */
  whole?: boolean;
}

/** A4. */
const [SHORT, LONG] = [595, 842];
const [MARGIN, LINE] = [56, 18];
/** The width between the margins of an upright page, and of a page in landscape. */
export const [UPRIGHT, LANDSCAPE] = [SHORT - 2 * MARGIN, LONG - 2 * MARGIN];
/** The space between the texts of a line. */
const GAP = 6;
const WIDTHS: readonly [letters: RegExp, width: number][] = [
  [/[ijlíì]/, 0.222],
  [/[.,:;/ ftI]/, 0.278],
  [/[r()-]/, 0.333],
  [/[\d$]/, 0.556],
  [/[mM]/, 0.833],
  [/\p{Lu}/u, 0.69],
];
/** Estimates the width of a text in Helvetica. */
export const widthOf = (text: string, size: number): number =>
  [...text].reduce((sum, letter) => sum + (WIDTHS.find(([letters]) => letters.test(letter))?.[1] ?? 0.54), 0) * size;

/** The characters of WinAnsi from 0x80 on, with spaces for unused codes. */
const TYPOGRAPHIC = '€ ‚ƒ„…†‡ˆ‰Š‹Œ Ž  ‘’“”•–—˜™š›œ žŸ';

function escaped(text: string): string {
  return text
    .normalize('NFC')
    .replace(/[\u2000-\u200a\u202f]/g, ' ')
    .replace(/[\u200b-\u200d\u2060\ufe0f]/g, '')
    .replace(/[^\u0020-\u00ff]/gu, (sign) => {
      const place = TYPOGRAPHIC.indexOf(sign);
      return place < 0 ? '?' : String.fromCharCode(0x80 + place);
    })
    .replace(/[\\()]/g, '\\$&');
}

/** Breaks the text into lines of this width. Cuts longer words. */
function wrapped(text: string, width: number, size: number): string[] {
  const lines = [''];
  for (const word of text.split(/\s+/).filter(Boolean)) {
    const longer = [lines.at(-1), word].filter(Boolean).join(' ');
    if (widthOf(longer, size) <= width) {
      lines[lines.length - 1] = longer;
      continue;
    }
    if (lines.at(-1)) lines.push('');
    for (const letter of word) {
      if (widthOf(lines.at(-1)! + letter, size) > width) lines.push('');
      lines[lines.length - 1] += letter;
    }
  }
  return lines;
}

/** Wraps texts that would overlap the next one, which turns one line into several. */
function broken(texts: readonly PdfText[], whole: number): PdfText[][] {
  const startOf = ({ text, x, right, size = 10 }: PdfText): number => x - (right ? widthOf(text, size) : 0);
  const parts = texts.map((one) => {
    const { text, x, right, whole: asOne, size = 10 } = one;
    const next = Math.min(whole, ...texts.map(startOf).flatMap((start) => (start > x ? start - GAP : [])));
    const width = widthOf(text, size);
    if (right || width <= next - x) return [one];
    if (asOne) return [{ ...one, size: (size * (next - x)) / width }];
    return wrapped(text, next - x, size).map((part) => ({ ...one, text: part }));
  });
  const height = Math.max(1, ...parts.map((lines) => lines.length));
  return Array.from({ length: height }, (_, i) => parts.flatMap((lines) => lines[i] ?? []));
}

export interface PdfLayout {
  landscape?: boolean;
  /** The height of a line. */
  step?: number;
  /** A table's headings, which each further page repeats. */
  headings?: readonly PdfText[];
}

/** Creates a PDF with lines of text on A4 pages, in a font that every viewer has. */
export function plainPdf(
  texts: readonly PdfText[][],
  { landscape = false, step = LINE, headings }: PdfLayout = {},
): Buffer {
  const [width, height] = landscape ? [LONG, SHORT] : [SHORT, LONG];
  const wrap = (line: readonly PdfText[]): PdfText[][] => broken(line, width - 2 * MARGIN);
  const again = headings ? wrap(headings) : [];
  const perPage = Math.floor((height - 2 * MARGIN) / step);
  const pages: PdfText[][][] = [[]];
  for (const row of texts.map(wrap)) {
    // Keep the lines of a table's row together.
    if (headings && pages.at(-1)!.length + row.length > perPage) pages.push([...again]);
    for (const line of row) {
      if (pages.at(-1)!.length === perPage) pages.push([]);
      pages.at(-1)!.push(line);
    }
  }
  const draw = ({ text, x, right, bold, size = 10 }: PdfText, line: number): string => {
    const left = MARGIN + x - (right ? widthOf(text, size) : 0);
    return `BT /${bold ? 'B' : 'R'} ${size} Tf ${left.toFixed(1)} ${height - MARGIN - line * step} Td (${escaped(text)}) Tj ET`;
  };
  const font = (name: string): string =>
    `<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding /WinAnsiEncoding >>`;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages.length} /Kids [${pages.map((_, i) => `${5 + 2 * i} 0 R`).join(' ')}] >>`,
    font('Helvetica'),
    font('Helvetica-Bold'),
    ...pages.flatMap((page, i) => {
      const content = page.flatMap((texts, line) => texts.map((text) => draw(text, line))).join('\n');
      return [
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${width} ${height}] /Resources << /Font << /R 3 0 R /B 4 0 R >> >> /Contents ${6 + 2 * i} 0 R >>`,
        `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
      ];
    }),
  ];
  let file = '%PDF-1.4\n';
  const places = objects.map((object, i) => {
    const place = file.length;
    file += `${i + 1} 0 obj\n${object}\nendobj\n`;
    return place;
  });
  const table = places.map((place) => `${String(place).padStart(10, '0')} 00000 n \n`).join('');
  const end = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${table}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF`;
  return Buffer.from(file + end, 'latin1');
}
