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

/** Files by their key. A key can stand for several. */
export type Assets = Record<string, string | string[]>;

/** The pictures that any game of this family starts from, by their key. */
export const baseList = (): Record<string, string> =>
  Object.fromEntries(Object.entries(FILES).map(([key, file]) => [key, `/gc/kp/static/images/${file}`]));

/** The same list, with every address changed. */
export const placed = (list: Assets, place: (address: string) => string): Assets =>
  Object.fromEntries(
    Object.entries(list).map(([key, file]) => [
      key,
      typeof file === 'string' ? place(file) : file.map(place),
    ]),
  );
