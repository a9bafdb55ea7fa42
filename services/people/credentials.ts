import { scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { newId } from '../ground/values.ts';

/** What is verified of an account, as bits. */
export const PHONE = 1;
export const EMAIL = 2;

/** A password as it is kept, never the word itself. */
export interface Password {
  salt: string;
  key: Buffer;
}

/** Hashing is slow on purpose: it runs beside everything else. */
const derive = promisify<string, string, number, object, Buffer>(scrypt);

export async function hash(password: string, salt = newId()): Promise<Password> {
  return { salt, key: await derive(password, salt, 32, {}) };
}

export async function matches(password: string, kept: Promise<Password> | undefined): Promise<boolean> {
  const known = await kept;
  return Boolean(known && timingSafeEqual((await hash(password, known.salt)).key, known.key));
}
