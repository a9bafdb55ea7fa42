export interface FacebookAuth {
  accessToken?: string;
  userID?: string;
}

/** The web SDK returns `status` and `authResponse`, the phone app returns `accessToken` itself. */
export interface FacebookLogin {
  status?: string;
  authResponse?: FacebookAuth;
  accessToken?: string;
}

export interface FacebookUser {
  id: string;
  email?: string;
  name?: string;
}

/** The part of Facebook's public SDK that the game uses. */
export interface FacebookSdk {
  init?(options: object): void;
  login(callback: (response: FacebookLogin | string) => void, params: { scope: string }): void;
  api<T>(path: string, callback: (answer: T) => void): void;
  api<T>(path: string, params: object, callback: (answer: T) => void): void;
  api<T>(path: string, method: string, callback: (answer: T) => void): void;
  getLoginStatus?(callback: (response: FacebookLogin) => void, refresh: boolean): void;
  logout(callback?: () => void): void;
  ui(options: { method: string; [option: string]: string }, callback: (answer: unknown) => void): void;
  XFBML?: { parse(): void };
}

/** The phone app's own Facebook object. */
export interface NativeFacebook {
  init(appId: string): FacebookSdk;
}

/** The phone app's Facebook plug-in. */
export interface FacebookPlugin {
  init(options: { appId: string }, done: () => void): void;
  login(options: object, callback: (response: FacebookLogin) => void): void;
  graphCall(...args: unknown[]): void;
  dialog(method: string, options: object, callback: (answer: unknown) => void): void;
  logout(callback: () => void): void;
}

declare global {
  interface Window {
    FB?: FacebookSdk;
    nativeFacebook?: NativeFacebook;
    facebookPlugin?: FacebookPlugin;
  }
}

export const facebookSdk = (): FacebookSdk | undefined => window.FB;
