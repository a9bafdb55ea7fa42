export function findOldChromium(): string | undefined;
