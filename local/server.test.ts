import { spawnSync } from 'node:child_process';
import { startTestServer } from '#local/test-client';

// Vitest resolves imports without a file ending, but plain Node, which runs the services, doesn't.
it('is found by Node, with all that it needs of the client', { timeout: 60_000 }, () => {
  const { status, stderr } = spawnSync(process.execPath, ['--eval', "import('#local/server')"], { encoding: 'utf8' });
  expect({ status, stderr }).toMatchObject({ status: 0 });
});

// A 404 with a message tells the client that the record was deleted.
it('says nothing of records where it serves nothing', async () => {
  const server = await startTestServer();
  onTestFinished(server.close);
  expect(await server.as('ana').delete('/nothing/1')).toMatchObject({ status: 404, body: '' });
  expect(await server.as('ana').delete('/webhook/nothing')).toMatchObject({
    status: 404,
    body: { message: 'Not found' },
  });
});
