import type { FastifyRequest } from 'fastify';
import { refuse } from '#local/refusal';

export interface SentFile {
  /** The name of the form field, usually "uploadFile". */
  field: string;
  name: string;
  type: string;
  content: Buffer;
}

export interface SentForm {
  files: SentFile[];
  fields: Record<string, string>;
}

const PICTURE = /^data:(image\/[\w.+-]+);base64,/;

/** Reads the files and texts of a multipart form. Texts with a data URL count as files. */
export async function readForm(request: FastifyRequest): Promise<SentForm> {
  if (!request.isMultipart()) refuse(400, 'Invalid request');
  const form: SentForm = { files: [], fields: {} };
  for await (const part of request.parts()) {
    if (part.type !== 'file') {
      form.fields[part.fieldname] = String(part.value);
      continue;
    }
    const sent = await part.toBuffer();
    const [head, type] = PICTURE.exec(sent.subarray(0, 64).toString('latin1')) ?? [];
    const content = head ? Buffer.from(sent.subarray(head.length).toString('latin1'), 'base64') : sent;
    form.files.push({ field: part.fieldname, name: part.filename, type: type ?? part.mimetype, content });
  }
  return form;
}
