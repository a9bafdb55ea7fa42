import { createVerify, generateKeyPairSync } from 'node:crypto';
import { expect, test } from 'vitest';
import { md5, sha1 } from './digest.ts';
import { Rsa } from './rsa.ts';
import { signInBackground } from './signature.ts';

test('signatures match the public key, in both formats of the private key', async () => {
  const { privateKey, publicKey } = generateKeyPairSync('rsa', { modulusLength: 1024 });
  for (const type of ['pkcs1', 'pkcs8'] as const) {
    const rsa = new Rsa(privateKey.export({ type, format: 'pem' }).toString());
    const pem = privateKey.export({ type, format: 'pem' }).toString();
    expect(await signInBackground(pem, '17')).toBe(rsa.sign('17'));
    for (let i = 0; i < 20; i++) {
      const signature = rsa.sign(`${i} é`);
      expect(createVerify('RSA-SHA1').update(`${i} é`).verify(publicKey, signature, 'base64')).toBe(true);
    }
  }
});

test('text that is not a key is refused at once', () => {
  expect(() => new Rsa('-----BEGIN RSA PRIVATE KEY-----\nAAAA\n-----END RSA PRIVATE KEY-----')).toThrow(
    'no private RSA key',
  );
});

test('digests match the published examples', () => {
  expect(sha1('abc')).toBe('a9993e364706816aba3e25717850c26c9cd0d89d');
  expect(md5('abc')).toBe('900150983cd24fb0d6963f7d28e17f72');
});
