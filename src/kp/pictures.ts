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

/** The pictures that any game of this family starts from, by their key. */
export const baseList = (): Record<string, string> =>
  Object.fromEntries(Object.entries(FILES).map(([key, file]) => [key, `/gc/kp/static/images/${file}`]));
