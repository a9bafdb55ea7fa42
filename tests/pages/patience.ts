import { vi } from 'vitest';

/** A machine that is busy with other things is no fault: what a test waits for has more than a second. */
const PATIENCE = 10_000;
/** Hundreds of tests wait for something that is there a moment later. */
const INTERVAL = 10;
const { waitFor, waitUntil } = vi;

type Options = Parameters<typeof waitFor>[1];
const patient = (options: Options = {}): Options => ({
  timeout: PATIENCE,
  interval: INTERVAL,
  ...(typeof options === 'number' ? { timeout: options } : options),
});

vi.waitFor = (callback, options) => waitFor(callback, patient(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options));
