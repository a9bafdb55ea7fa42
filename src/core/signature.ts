import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';

const INTEGER = 0x02;
const SEQUENCE = 0x30;
const ALGORITHM = { name: 'RSASSA-PKCS1-v1_5', hash: 'SHA-1' };
const JWK_FIELDS = ['n', 'e', 'd', 'p', 'q', 'dp', 'dq', 'qi'];

/**
 * Signs text with a private RSA key in PEM format: PKCS #1 version 1.5 with SHA-1, in Base64. Browsers do this in the
 * background, but only on secure pages. Elsewhere, loads `Rsa`, whose signatures take half a frame on a phone.
 */
export async function signInBackground(pem: string, text: string): Promise<string> {
  const { subtle } = globalThis.crypto ?? {};
  if (!subtle) return new (await import('./rsa.ts')).Rsa(pem).sign(text);
  const key = imported.get(pem) ?? importKey(subtle, pem);
  imported.set(pem, key);
  const signature = await subtle.sign(ALGORITHM.name, await key, new TextEncoder().encode(text));
  return toBase64(bytesToHex(new Uint8Array(signature)));
}

const imported = new Map<string, Promise<CryptoKey>>();

function importKey(subtle: SubtleCrypto, pem: string): Promise<CryptoKey> {
  const parts = readIntegers(pem)
    .slice(1)
    .map((bytes) => toBase64(bytesToHex(bytes).replace(/^(00)+/, '')));
  const jwk = Object.fromEntries(JWK_FIELDS.map((name, i) => [name, toUrlForm(parts[i] ?? '')]));
  return subtle.importKey('jwk', { kty: 'RSA', ...jwk }, ALGORITHM, false, ['sign']);
}

const toUrlForm = (base64: string): string =>
  base64.replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '');

/**
 * Returns the integers of a key in their standard order: version, modulus, exponents, primes and the values derived
 * from them.
 */
export function readIntegers(pem: string): Uint8Array[] {
  const body = pem.replace(/-----[^-]+-----/g, '').replace(/\s/g, '');
  const outer = readSequence(Uint8Array.from(atob(body), (character) => character.charCodeAt(0)));
  // PKCS #8 wraps the PKCS #1 key: version, algorithm, then the key itself as an octet string.
  const wrapped = outer[1]?.type === SEQUENCE ? outer[2] : undefined;
  const fields = wrapped ? readSequence(wrapped.content) : outer;
  return fields.filter(({ type }) => type === INTEGER).map(({ content }) => content);
}

interface Field {
  type: number;
  content: Uint8Array;
}

function readSequence(der: Uint8Array): Field[] {
  const [sequence] = readFields(der);
  if (sequence?.type !== SEQUENCE) throw new Error('This is no private RSA key.');
  return readFields(sequence.content);
}

function readFields(der: Uint8Array): Field[] {
  const fields: Field[] = [];
  for (let at = 0; at < der.length; ) {
    const first = der[at + 1] ?? 0;
    const long = first > 0x7f ? first & 0x7f : 0;
    const length = long ? Number(`0x${bytesToHex(der.subarray(at + 2, at + 2 + long))}`) : first;
    const start = at + 2 + long;
    fields.push({ type: der[at] ?? 0, content: der.subarray(start, start + length) });
    at = start + length;
  }
  return fields;
}

export const toBase64 = (hex: string): string => btoa(String.fromCharCode(...hexToBytes(hex)));
