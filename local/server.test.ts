import { spawnSync } from 'node:child_process';

// Tests find a file that is named without its ending. Node, which runs the services as they are written, doesn't.
it('is found by Node, with all that it needs of the client', { timeout: 60_000 }, () => {
  const { status, stderr } = spawnSync(process.execPath, ['--eval', "import('#local/server')"], { encoding: 'utf8' });
  expect({ status, stderr }).toMatchObject({ status: 0 });
});
