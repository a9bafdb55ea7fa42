export interface KikUser {
  username: string;
  fullName: string;
}

/** The messenger that can embed the game's pages and confirm the identity of its user. */
export interface KikPlatform {
  enabled: boolean;
  getUser(callback: (user?: KikUser) => void): void;
  sign(username: string, callback: (signature?: string, username?: string, host?: string) => void): void;
}

declare global {
  interface Window {
    kik?: KikPlatform;
  }
}

export const kik = (): KikPlatform | undefined => window.kik;
