/** What stands on a line: its text, where it begins, and how large it is. */
export interface PdfText {
  text: string;
  x: number;
  /** Ends at x instead of beginning there. */
  right?: boolean;
  bold?: boolean;
  size?: number;
}

const [WIDTH, HEIGHT, MARGIN, LINE] = [595, 842, 56, 18];
/** Helvetica is about half as wide as it is high, figures a little more. */
const widthOf = (text: string, size: number): number =>
  [...text].reduce((sum, letter) => sum + (/[\d$]/.test(letter) ? 0.556 : /[.,:; ]/.test(letter) ? 0.278 : 0.54), 0) *
  size;

function escaped(text: string): string {
  return text
    .replace(/[\u2013\u2014]/g, '-')
    .replace(/[^\u0020-\u00ff]/g, '?')
    .replace(/[\\()]/g, '\\$&');
}

/** A plain document of some lines on A4 pages, in a font that every reader has. */
export function plainPdf(lines: readonly PdfText[][]): Buffer {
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
