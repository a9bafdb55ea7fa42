import { createPrivateKey, generateKeyPairSync } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';

const FOLDER = resolve('node_modules/.cache/furrowfen');
const FILE = resolve(FOLDER, 'client-credential.pem');

/**
 * Returns the key with which the client signs: the operator's from the environment, or else one created for this
 * machine.
 */
export function clientCredential(): string {
  const own = process.env.CLIENT_CREDENTIAL;
  if (own) {
    if (!isPrivateRsaKey(own))
      throw new Error('CLIENT_CREDENTIAL must be a private RSA key as PEM text, without a password.');
    return own;
  }
  if (!existsSync(FILE)) {
    mkdirSync(FOLDER, { recursive: true });
    const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
    save(privateKey.export({ type: 'pkcs1', format: 'pem' }));
  }
  return readFileSync(FILE, 'utf8');
}

function isPrivateRsaKey(pem: string): boolean {
  try {
    return createPrivateKey(pem).asymmetricKeyType === 'rsa';
  } catch {
    return false;
  }
}

/** If two servers start at the same time, both use the key of the first one. */
function save(key: string | Buffer): void {
  try {
    writeFileSync(FILE, key, { mode: 0o600, flag: 'wx' });
  } catch (error) {
    if (!existsSync(FILE)) throw error;
  }
}
