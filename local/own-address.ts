export const port = Number(process.env['PORT'] ?? 4310);

/** The address for links that are opened outside the client, such as those in e-mails. */
export const ownAddress = (process.env['KAVORI_ADDRESS'] ?? `http://localhost:${port}`).replace(/\/+$/, '');
