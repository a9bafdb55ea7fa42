import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { sha1 } from './digest.ts';

/** The fixed start of a SHA-1 digest inside a signature. */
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

/** Signs texts with a private RSA key, given as PEM text: PKCS #1 version 1.5 over SHA-1, in Base64. */
export class Rsa {
  private readonly key: Key;

  constructor(pem: string) {
    this.key = readKey(pem);
  }

  sign(text: string): string {
    const { size, p, q, dp, dq, qInverse } = this.key;
    const message = BigInt(`0x${pad(sha1(text), size)}`);
    // Two powers of half the length cost a quarter of one whole.
    const a = power(message % p, dp, p);
    const b = power(message % q, dq, q);
    const signature = b + q * modulo((a - b) * qInverse, p);
    return toBase64(signature.toString(16).padStart(size * 2, '0'));
  }
}

/** Signs one text. */
export const sign = (pem: string, text: string): string => new Rsa(pem).sign(text);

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
  const body = pem.replace(/-----[^-]+-----/g, '').replace(/\s/g, '');
  const outer = readSequence(Uint8Array.from(atob(body), (sign) => sign.charCodeAt(0)));
  // PKCS #8 wraps the PKCS #1 key: version, algorithm, then the key itself as an octet string.
  const wrapped = outer[1]?.type === SEQUENCE ? outer[2] : undefined;
  const fields = wrapped ? readSequence(wrapped.content) : outer;
  const numbers = fields
    .filter(({ type }) => type === INTEGER)
    .map(({ content }) => BigInt(`0x${bytesToHex(content)}`));
  const [, modulus, , , p, q, dp, dq, qInverse] = numbers;
  if (!modulus || !p || !q || !dp || !dq || !qInverse) throw new Error('This is no private RSA key.');
  return { size: Math.ceil(modulus.toString(16).length / 2), p, q, dp, dq, qInverse };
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
