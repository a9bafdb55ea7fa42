/*
 * Checks over HTTP how the game's service treats sequence numbers. Each call of ask returns the
 * number from the response, and the test feeds these numbers into later requests.
 */
import { expect, test } from 'vitest';
import { Rsa } from '../../src/core/rsa.ts';
import { clientCredential } from '../../tools/clientCredential.ts';
import { serve } from '../testing.ts';

const origin = serve();
const rsa = new Rsa(clientCredential());

/** Sends a request with a sequence number, and signs it correctly unless told otherwise. */
async function ask(path: string, useq?: string | null, seq = useq && rsa.sign(String(Number(useq) + 1))) {
  const headers = { cookie: 'world=numbers', 'api-key': 'fern', ...(useq && seq && { useq, seq }) };
  const reply = await fetch(`${origin()}/fynapi/${path}`, { headers });
  return { status: reply.status, number: reply.headers.get('seq'), body: await reply.json() };
}

test('a request that is repeated with the same number is refused, and each response brings a new number', async () => {
  const first = await ask('nothing');
  // Here 404 means that the sequence check has let the request through and only the path is
  // unknown.
  expect(first).toMatchObject({ status: 404, body: { name: 'Error', message: expect.any(String) } });
  expect((await ask('nothing', first.number)).status).toBe(404);
  const again = await ask('nothing', first.number);
  expect(again).toMatchObject({ status: 409, body: { name: 'Sequence' } });
  // Even the refused response carried a usable number.
  expect((await ask('nothing', again.number)).status).toBe(404);
  // Requests that are sent in parallel have the same number.
  expect((await ask('another', first.number)).status).toBe(404);
  // The signature is right, but 7 was not issued to this device.
  expect((await ask('nothing', '7')).status).toBe(409);
  // The number is valid, but the signature belongs to another one.
  expect(await ask('nothing', again.number, rsa.sign('7'))).toMatchObject({
    status: 403,
    body: { name: 'AccessDenied' },
  });
});
