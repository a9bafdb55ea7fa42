/*
 * Checks which values of CLIENT_CREDENTIAL are accepted as the signing key. Each case sets the
 * variable, then calls `clientCredential`, which reads it anew on every call. The keys are
 * generated once for all cases.
 */
import { createPrivateKey, generateKeyPairSync } from 'node:crypto';
import { afterEach, expect, test, vi } from 'vitest';
import { clientCredential } from './clientCredential.ts';

// Restores the variable, so that no case sees the value of another.
afterEach(() => void vi.unstubAllEnvs());

const { privateKey, publicKey } = generateKeyPairSync('rsa', { modulusLength: 1024 });
const { privateKey: curve } = generateKeyPairSync('ec', { namedCurve: 'P-256' });
const pem = privateKey.export({ type: 'pkcs8', format: 'pem' }).toString();

test.each([
  ['PEM text', pem],
  ['text with "\\n" for each line break', pem.replaceAll('\n', '\\n')],
  ['text with a comment before the key', `Bag Attributes\n${pem}`],
])('the key of the operator can be given as %s', (_, given) => {
  vi.stubEnv('CLIENT_CREDENTIAL', given);
  // Compares keys, not texts: the input is PKCS#8, but the result is PKCS#1.
  expect(createPrivateKey(clientCredential()).equals(privateKey)).toBe(true);
});

test.each([
  ['an empty text', '', 'is empty'],
  ['the name of a file', 'key.pem', 'is not a private RSA key'],
  ['a public key', publicKey.export({ type: 'spki', format: 'pem' }).toString(), 'is not a private RSA key'],
  [
    'another kind of key',
    curve.export({ type: 'pkcs8', format: 'pem' }).toString(),
    'is not a private RSA key',
  ],
  [
    'a key with a password',
    privateKey.export({ type: 'pkcs8', format: 'pem', cipher: 'aes-256-cbc', passphrase: 'x' }).toString(),
    'is not a private RSA key',
  ],
])('%s is refused with a clear message', (_, given, message) => {
  vi.stubEnv('CLIENT_CREDENTIAL', given);
  // Passes the function uncalled, since `toThrow` must call it to catch the error.
  expect(clientCredential).toThrow(`CLIENT_CREDENTIAL ${message}`);
});
