import { spawnSync } from 'node:child_process';
import { startTestServer } from '#local/test-client';

// Vitest resolves imports without a file ending, but plain Node, which runs the services, doesn't.
it('can be imported by plain Node, with all files of the client that it uses', { timeout: 60_000 }, () => {
  const { status, stderr } = spawnSync(process.execPath, ['--eval', "import('#local/server')"], { encoding: 'utf8' });
  expect({ status, stderr }).toMatchObject({ status: 0 });
});

// A 404 with a message tells the client that the record was deleted.
it('sends no message for unknown addresses', async () => {
  const server = await startTestServer();
  onTestFinished(server.close);
  expect(await server.as('ana').delete('/nothing/1')).toMatchObject({ status: 404, body: '' });
  expect(await server.as('ana').delete('/webhook/nothing')).toMatchObject({
    status: 404,
    body: { message: 'Not found' },
  });
});

it('tells people who open the address of a missing file what to do', async () => {
  const server = await startTestServer();
  onTestFinished(server.close);
  const open = (accept: string) => server.app.inject({ url: '/files/invoices/a/1.pdf?key=cut', headers: { accept } });
  const page = await open('text/html,*/*');
  expect([page.statusCode, page.body]).toEqual([404, expect.stringContaining('Peça um novo a quem o enviou.')]);
  expect((await open('image/webp,*/*')).json()).toEqual({ message: 'not-found' });
});
