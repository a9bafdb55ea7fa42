/*
 * Turns bytes and text into lowercase hexadecimal, with text hashed as its UTF-8 bytes.
 */
import { md5 as md5Bytes, sha1 as sha1Bytes } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

export const HEX = '0123456789abcdef';

/**
 * Expects 0 to 255; the padding keeps two digits per byte, so 10 gives "0a".
 */
export const toHex = (byte: number): string => byte.toString(16).padStart(2, '0');
export const sha1 = (text: string): string => bytesToHex(sha1Bytes(utf8ToBytes(text)));
export const md5 = (text: string): string => bytesToHex(md5Bytes(utf8ToBytes(text)));

/** Returns 32 random hexadecimal digits. */
export const guid = (): string => bytesToHex(crypto.getRandomValues(new Uint8Array(16)));
