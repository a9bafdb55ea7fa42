export function findOldChromium(version: 111 | 119): string | undefined;
