import { createPrivateKey, generateKeyPairSync } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Plugin } from 'vite';

const FOLDER = resolve('node_modules/.cache/furrowfen');
const FILE = resolve(FOLDER, 'client-credential.pem');

/**
 * Returns the key with which the client signs: the operator's from the environment, or else one created for this
 * machine.
 */
export function clientCredential(): string {
  const own = process.env.CLIENT_CREDENTIAL;
  // An empty value is an error as well: it can come from a secret that the build cannot read.
  if (own !== undefined) return readKey(own);
  if (!existsSync(FILE)) {
    mkdirSync(FOLDER, { recursive: true });
    const { privateKey } = generateKeyPairSync('rsa', { modulusLength: 2048 });
    save(privateKey.export({ type: 'pkcs1', format: 'pem' }));
  }
  return readFileSync(FILE, 'utf8');
}

/** Tells operators if they have forgotten the key. `npm start` hides messages of this level. */
export function credentialNotice(): Plugin {
  return {
    name: 'furrowfen-credential-notice',
    closeBundle() {
      if (process.env.CLIENT_CREDENTIAL === undefined)
        this.info('CLIENT_CREDENTIAL is not set, so this build only works with the local services.');
    },
  };
}

function readKey(pem: string): string {
  try {
    // Some CI systems store a line break as a backslash and an "n".
    const key = createPrivateKey(pem.replaceAll('\\n', '\n'));
    if (key.asymmetricKeyType === 'rsa') return key.export({ type: 'pkcs1', format: 'pem' }).toString();
  } catch {
    // The error of OpenSSL does not say what is wrong.
  }
  const fault = pem.trim() ? 'not a private RSA key' : 'empty';
  throw new Error(
    `CLIENT_CREDENTIAL is ${fault}. It must contain the key itself as PEM text, without a password.`,
  );
}

/** If two servers start at the same time, both use the key of the first one. */
function save(key: string | Buffer): void {
  try {
    writeFileSync(FILE, key, { mode: 0o600, flag: 'wx' });
  } catch (error) {
    if (!existsSync(FILE)) throw error;
  }
}
