import { vi } from 'vitest';

/** Milliseconds. The default timeout of one second is too short on a busy machine. */
const TIMEOUT = 25_000;
const { waitFor, waitUntil } = vi;

vi.waitFor = (callback, options = TIMEOUT) => waitFor(callback, options);
vi.waitUntil = (callback, options = TIMEOUT) => waitUntil(callback, options);
