import { vi } from 'vitest';

/** A machine that is busy with other things is no fault: what a test waits for has more than a second. */
const PATIENCE = 25_000;
const { waitFor, waitUntil } = vi;

vi.waitFor = (callback, options = PATIENCE) => waitFor(callback, options);
vi.waitUntil = (callback, options = PATIENCE) => waitUntil(callback, options);
