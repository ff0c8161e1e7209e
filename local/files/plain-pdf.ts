/** What stands on a line: its text, where it begins, and how large it is. */
export interface PdfText {
  text: string;
  x: number;
  /** Ends at x instead of beginning there. */
  right?: boolean;
  bold?: boolean;
  size?: number;
  /** Stays on one line, in letters as small as that takes, because it is there to be copied. */
  whole?: boolean;
}

const [WIDTH, HEIGHT, MARGIN, LINE] = [595, 842, 56, 18];
/** Between the texts of a line. */
const GAP = 6;
const WIDTHS: readonly [letters: RegExp, width: number][] = [
  [/[ijlíì]/, 0.222],
  [/[.,:;/ ftI]/, 0.278],
  [/[r()-]/, 0.333],
  [/[\d$]/, 0.556],
  [/[mM]/, 0.833],
  [/\p{Lu}/u, 0.69],
];
/** Helvetica's letters are about half as wide as they are high, its capitals and figures a little more. */
const widthOf = (text: string, size: number): number =>
  [...text].reduce((sum, letter) => sum + (WIDTHS.find(([letters]) => letters.test(letter))?.[1] ?? 0.54), 0) * size;

/** What WinAnsi has from 0x80 on; a space stands for what it leaves out. */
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

/** The text in lines of this width. A word that fits on none is cut. */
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

/** The lines that a line takes whose texts are too long to stand beside each other. */
function broken(texts: readonly PdfText[]): PdfText[][] {
  const startOf = ({ text, x, right, size = 10 }: PdfText): number => x - (right ? widthOf(text, size) : 0);
  const parts = texts.map((one) => {
    const { text, x, right, whole, size = 10 } = one;
    const next = Math.min(WIDTH - 2 * MARGIN, ...texts.map(startOf).flatMap((start) => (start > x ? start - GAP : [])));
    const width = widthOf(text, size);
    if (right || width <= next - x) return [one];
    if (whole) return [{ ...one, size: (size * (next - x)) / width }];
    return wrapped(text, next - x, size).map((part) => ({ ...one, text: part }));
  });
  const height = Math.max(1, ...parts.map((lines) => lines.length));
  return Array.from({ length: height }, (_, i) => parts.flatMap((lines) => lines[i] ?? []));
}

/** A plain document of some lines on A4 pages, in a font that every reader has. */
export function plainPdf(texts: readonly PdfText[][]): Buffer {
  const lines = texts.flatMap(broken);
  const perPage = Math.floor((HEIGHT - 2 * MARGIN) / LINE);
  const pages = Array.from({ length: Math.max(1, Math.ceil(lines.length / perPage)) }, (_, i) =>
    lines.slice(i * perPage, (i + 1) * perPage),
  );
  const draw = ({ text, x, right, bold, size = 10 }: PdfText, line: number): string => {
    const left = MARGIN + x - (right ? widthOf(text, size) : 0);
    return `BT /${bold ? 'B' : 'R'} ${size} Tf ${left.toFixed(1)} ${HEIGHT - MARGIN - line * LINE} Td (${escaped(text)}) Tj ET`;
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
        `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${WIDTH} ${HEIGHT}] /Resources << /Font << /R 3 0 R /B 4 0 R >> >> /Contents ${6 + 2 * i} 0 R >>`,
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
