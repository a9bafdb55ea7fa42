/**
 * Types for TypeScript callers; the search can end without a result.
 */
export function findChromium(): string | undefined;
export function needChromium(): Promise<void>;
