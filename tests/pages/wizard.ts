/*
 * Opens the sign-in wizard with options from the query string, and greets the user once it is
 * done. Texts, user and drag handling are set up first, then fonts and pictures are loaded. `open`
 * comes last because it reads the pictures from `resources`.
 */
import './styles.ts';
import dictionary from '../../services/dictionaries/fyn.en.json';
import { strings } from '../../src/core/strings.ts';
import { shellList } from '../../src/fyn/manifest.ts';
import { loadFonts } from '../../src/fyn/shell/fonts.ts';
import { fyn_back, fyn_login1, fyn_login2 } from '../../src/fyn/shell/loginLooks.ts';
import { gameTexts } from '../../src/fyn/texts.ts';
import { fyn_button } from '../../src/fyn/ui/buttons.ts';
import { ResourceLoader } from '../../src/kp/resourceLoader.ts';
import { baseTexts } from '../../src/kp/texts.ts';
import { kp_loginWiz } from '../../src/kp/wizard/loginWiz.ts';
import { make } from '../../src/platform/dom.ts';
import { listen } from '../../src/platform/events.ts';
import { addressOf, image, resources } from '../../src/platform/images.ts';
import { User } from '../../src/vod/user/user.ts';
import { Drag } from '../../src/widgets/drag.ts';

/** `?all` offers every way to sign in, `?plain` shows the toolkit's own buttons, `?emailOnly` leaves out the lists. */
const query = new URLSearchParams(location.search);
/**
 * Only the presence of the parameter counts: `?all` and `?all=0` both give 1.
 */
const has = (name: string): 0 | 1 => (query.has(name) ? 1 : 0);

const looks = {
  mainButton: fyn_login1,
  optionButton: fyn_login2,
  loginButton: fyn_button,
  backButton: fyn_back,
};

function open(): void {
  const element = make('div');
  const wizard = kp_loginWiz.on(element, {
    hash: has('nohash') ? 0 : 1,
    $logo: image('title'),
    splash: addressOf('splash'),
    background: addressOf('greenBg'),
    wave: addressOf('wave'),
    emailOnly: has('emailOnly'),
    twitter: has('all'),
    phonenumber: has('all'),
    ...(query.has('plain') ? {} : looks),
  });
  // The function is kept in a constant because `removeEventListener` needs the same one again.
  // Without the removal, changes of the hash would still reach a wizard that is done.
  const follow = (): void => wizard.processHash();
  window.addEventListener('hashchange', follow);
  listen(element, 'done', () => {
    window.removeEventListener('hashchange', follow);
    document.body.append(make('p', '', `Hello ${User.instance.user?.email}`));
  });
}

// Later tables win, so a text in the dictionary replaces one with the same key in the other two.
strings.table = { ...baseTexts(), ...gameTexts(), ...dictionary };
new User();
Drag.start();
loadFonts(
  () => {},
  () =>
    ResourceLoader.load(
      shellList(),
      (key, address, loaded) => {
        // Stores each picture as it arrives, both as an address and as the loaded object, for
        // `image` and `addressOf` in `open`.
        resources.images[key] = address;
        Object.assign(resources.$images, { [key]: loaded });
      },
      open,
    ),
);
