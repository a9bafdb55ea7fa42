import { scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { newId } from '../server/values.ts';

/** Flags for the verified contact details of an account. */
export const PHONE = 1;
export const EMAIL = 2;

/** A salted hash of a password. */
export interface Password {
  salt: string;
  key: Buffer;
}

/** Hashing is slow on purpose, so it runs asynchronously. */
const derive = promisify<string, string, number, object, Buffer>(scrypt);

export async function hash(password: string, salt = newId()): Promise<Password> {
  return { salt, key: await derive(password, salt, 32, {}) };
}

export async function matches(password: string, kept: Promise<Password> | undefined): Promise<boolean> {
  const known = await kept;
  return Boolean(known && timingSafeEqual((await hash(password, known.salt)).key, known.key));
}
