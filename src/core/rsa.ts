import { bytesToHex } from '@noble/hashes/utils.js';
import { sha1 } from './digest.ts';
import { readIntegers, toBase64 } from './signature.ts';

/** The fixed prefix of a SHA-1 digest in a signature. */
const SHA1_INFO = '3021300906052b0e03021a05000414';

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
