const FILES = {
  ajaxLoader: 'ajax-loader.gif',
  Xbutton: 'Xbutton.png',
  XbuttonBlue: 'x-blue.png',
  arrowRight: 'arrow-right.png',
  close: 'icon-close.png',
  white: 'white.png',
  transparent: 'transparent.png',
  alert: 'alert.png',
  info: 'info.png',
  fb: 'fb_login_icon.gif',
  invite: 'invite.png',
  profile: 'profile.png',
  fsticky: 'fsticky.png',
  flock: 'flock.png',
  emote: 'emot2.png',
};

/** Addresses of files by key. A key can stand for several files. */
export type Assets = Record<string, string | string[]>;

/** Returns the addresses of the pictures that all games need. */
export const baseList = (): Record<string, string> =>
  Object.fromEntries(Object.entries(FILES).map(([key, file]) => [key, `/gc/kp/static/images/${file}`]));

/** Returns the list with every address replaced by the result of `place`. */
export const mapAddresses = (list: Assets, place: (address: string) => string): Assets =>
  Object.fromEntries(
    Object.entries(list).map(([key, file]) => [
      key,
      typeof file === 'string' ? place(file) : file.map(place),
    ]),
  );
