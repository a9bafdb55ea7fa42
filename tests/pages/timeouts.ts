import { vi } from 'vitest';

/** Milliseconds. The default timeout of one second is too short on a busy machine. */
const PATIENCE = 25_000;
const { waitFor, waitUntil } = vi;

vi.waitFor = (callback, options = PATIENCE) => waitFor(callback, options);
vi.waitUntil = (callback, options = PATIENCE) => waitUntil(callback, options);
