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
