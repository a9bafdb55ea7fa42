import { Utils } from '../../core/language.ts';
import { error as errorText, string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import type { Widget } from '../../platform/widget.ts';
import { type NamedId, theLanguages } from '../../vod/caches/names.ts';
import { theProfiles } from '../../vod/caches/profiles.ts';
import { setProfile } from '../../vod/user/profile.ts';
import { setFacebook, twitter } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busyEvenIfClosed, busyInBackground } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { offeredLanguages } from '../ui/words/languages.ts';
import { SettingsEdit } from './editForm.ts';
import { setEmail } from './email.ts';
import { changePassword } from './password.ts';
import './texts.ts';

/** The entries of the "Account" group in the settings, and the dialogs for changing them. */

export interface AccountEntry {
  id: string;
  label: string;
  value: string;
  /** Indicates what a tap does: change the value, or connect an account. */
  icon: string;
  /** Loads a value that needs a request. */
  later?: (show: (value: string) => void) => void;
  press: (row: Widget) => void;
}

const unconfirmed = (email: string): string => `${email} (${string('labelNotValidated')})`;

export function accountEntries(changed: () => void): AccountEntry[] {
  const { email, facebookId, twitterId } = theUser.get();
  const link = (id: unknown): Pick<AccountEntry, 'value' | 'icon'> =>
    id
      ? { value: string('labelConnected'), icon: 'fi-check' }
      : { value: string('labelConnectNow'), icon: 'fi-link' };
  const icon = 'fi-pencil';
  const all: (AccountEntry | false)[] = [
    {
      id: 'email',
      label: string('labelEmail'),
      value: email ? (theUser.hasConfirmedEmail ? email : unconfirmed(email)) : string('labelNotSet'),
      icon,
      later: (show) =>
        fyn.api.getPending(
          ({ email: pending }) => pending && show(unconfirmed(pending)),
          () => {},
        ),
      press: () => editEmail(changed),
    },
    Boolean(email) && {
      id: 'pass',
      label: string('labelPassword'),
      value: '*'.repeat(13),
      icon,
      press: editPassword,
    },
    {
      id: 'lang',
      label: string('labelLanguage2'),
      value: '',
      icon,
      later: loadLanguageName,
      press: chooseLanguage,
    },
    !CONFIG.mobi && {
      id: 'fb',
      label: string('labelFacebook'),
      ...link(facebookId),
      press: linkFacebook,
    },
    { id: 'twitter', label: string('labelTwitter'), ...link(twitterId), press: linkTwitter },
  ];
  return all.filter((entry) => entry !== false);
}

function loadLanguageName(show: (value: string) => void): void {
  theLanguages.get(
    (languages) =>
      theProfiles.get(theUser.userId, ({ languageId }) =>
        show(languages.find(({ id }) => id === languageId)?.name ?? string('labelNotSet')),
      ),
    () => {},
  );
}

function editEmail(changed: () => void): void {
  const { email: current = '' } = theUser.get();
  const button = string('buttonSubmit');
  const form = SettingsEdit.on(make('div'), {
    title: string('titleUpdateEmail'),
    button,
    email: true,
    current,
  });
  form.submitted.addListener(({ email }) => setEmail(form, email, changed));
}

export function editPassword(): void {
  const form = SettingsEdit.on(make('div'), {
    title: string('titleUpdatePass'),
    button: string('buttonSubmit'),
    current: theUser.get().email ?? '',
    pass: true,
    passConfirm: true,
  });
  form.submitted.addListener(({ pass, passConfirm }) => {
    const answered = busyEvenIfClosed(form);
    const saved = (text: string): void => {
      form.close();
      smokeySimple(text);
    };
    changePassword(
      [pass, passConfirm],
      answered(saved),
      answered((text) => form.showErrors(text)),
    );
  });
}

function chooseLanguage(): void {
  const answered = opening();
  offeredLanguages(answered(showLanguages), answered(onError()));
}

function showLanguages(languages: NamedId[]): void {
  const dialog = fyn_dialog.on(make('div'), { title: string('titleUpdateLang') });
  const list = make('ul', 'rows languages');
  for (const { id, name } of languages) {
    const row = make('li', '', html`<button class="listRow" lang="${id}">${name}</button>`);
    onClick(row, () => {
      dialog.close();
      const question = { title: string('titleChangeLanguage', name), body: string('bodyReloadRequired') };
      confirm(question, () => changeLanguage(id));
    });
    list.append(row);
  }
  dialog.element.querySelector('.body')?.append(list);
}

function changeLanguage(languageId: string): void {
  const answered = busyInBackground();
  setProfile(
    User.instance,
    { languageId },
    answered(() => {
      Utils.languageId(languageId);
      location.reload();
    }),
    answered(onError('Profile')),
  );
}

function linkFacebook(row: Widget): void {
  const answered = busyEvenIfClosed(row);
  setFacebook(
    User.instance,
    answered(() => smokeySimple(string('msgFbConnected'))),
    answered((status) => status && Alert.start(string('titleError'), errorText('Facebook', status))),
  );
}

function linkTwitter(): void {
  twitter(
    User.instance,
    () => smokeySimple(string('msgTwitterConnected')),
    (status) => status && Alert.start(string('titleError'), errorText('Twitter', Number(status))),
    { path: '/ejs/close', target: '_blank', action: 'add' },
  );
}
