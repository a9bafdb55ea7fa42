import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { sha1 } from './digest.ts';

/** The fixed prefix of a SHA-1 digest in a signature. */
const SHA1_INFO = '3021300906052b0e03021a05000414';
const INTEGER = 0x02;
const SEQUENCE = 0x30;

interface Key {
  /** Length of the modulus in bytes. */
  size: number;
  p: bigint;
  q: bigint;
  dp: bigint;
  dq: bigint;
  qInverse: bigint;
}

/** Signs text with a private RSA key in PEM format: PKCS #1 version 1.5 with SHA-1, in Base64. */
export class Rsa {
  private readonly key: Key;

  constructor(pem: string) {
    this.key = readKey(pem);
  }

  sign(text: string): string {
    const { size, p, q, dp, dq, qInverse } = this.key;
    const message = BigInt(`0x${pad(sha1(text), size)}`);
    // Two exponentiations of half the length take a quarter of the time of a full one.
    const a = power(message % p, dp, p);
    const b = power(message % q, dq, q);
    const signature = b + q * modulo((a - b) * qInverse, p);
    return toBase64(signature.toString(16).padStart(size * 2, '0'));
  }
}

export const sign = (pem: string, text: string): string => new Rsa(pem).sign(text);

const ALGORITHM = { name: 'RSASSA-PKCS1-v1_5', hash: 'SHA-1' };
const JWK_FIELDS = ['n', 'e', 'd', 'p', 'q', 'dp', 'dq', 'qi'];

/**
 * Signs like `Rsa`, but in the background: a signature by `Rsa` takes half a frame on a phone. Browsers offer this on
 * secure pages only; elsewhere it uses `Rsa`.
 */
export async function signInBackground(pem: string, text: string): Promise<string> {
  const { subtle } = globalThis.crypto ?? {};
  if (!subtle) return sign(pem, text);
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

function pad(digest: string, size: number): string {
  const info = SHA1_INFO + digest;
  return `0001${'ff'.repeat(size - info.length / 2 - 3)}00${info}`;
}

const modulo = (value: bigint, modulus: bigint): bigint => ((value % modulus) + modulus) % modulus;

function power(base: bigint, exponent: bigint, modulus: bigint): bigint {
  let result = 1n;
  for (const digit of exponent.toString(2)) {
    result = (result * result) % modulus;
    if (digit === '1') result = (result * base) % modulus;
  }
  return result;
}

function readKey(pem: string): Key {
  const numbers = readIntegers(pem).map((bytes) => BigInt(`0x${bytesToHex(bytes)}`));
  const [, modulus, , , p, q, dp, dq, qInverse] = numbers;
  if (!modulus || !p || !q || !dp || !dq || !qInverse) throw new Error('This is no private RSA key.');
  return { size: Math.ceil(modulus.toString(16).length / 2), p, q, dp, dq, qInverse };
}

/**
 * Returns the integers of a key in their standard order: version, modulus, exponents, primes and the values derived
 * from them.
 */
function readIntegers(pem: string): Uint8Array[] {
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

const toBase64 = (hex: string): string => btoa(String.fromCharCode(...hexToBytes(hex)));
