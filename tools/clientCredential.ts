import { generateKeyPairSync } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';

const FOLDER = resolve('node_modules/.cache/furrowfen');
const FILE = resolve(FOLDER, 'client-credential.pem');

/** The key that the client signs with: the operator's, from the environment, else one made for this machine. */
export function clientCredential(): string {
  if (process.env.CLIENT_CREDENTIAL) return process.env.CLIENT_CREDENTIAL;
  if (!existsSync(FILE)) {
    mkdirSync(FOLDER, { recursive: true });
    const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
    keep(privateKey.export({ type: 'pkcs1', format: 'pem' }));
  }
  return readFileSync(FILE, 'utf8');
}

/** Where two servers start at once, the key of the first one counts for both. */
function keep(key: string | Buffer): void {
  try {
    writeFileSync(FILE, key, { mode: 0o600, flag: 'wx' });
  } catch (error) {
    if (!existsSync(FILE)) throw error;
  }
}
