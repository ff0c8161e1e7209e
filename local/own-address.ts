export const port = Number(process.env['PORT'] ?? 4310);

/** Where people reach these services: links in e-mails are opened outside the client. */
export const ownAddress = (process.env['KAVORI_ADDRESS'] ?? `http://localhost:${port}`).replace(/\/+$/, '');
