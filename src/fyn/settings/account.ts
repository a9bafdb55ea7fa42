import { Utils } from '../../core/language.ts';
import { error as errorText, string } from '../../core/strings.ts';
import { make } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { theLanguages } from '../../vod/caches/names.ts';
import { theProfiles } from '../../vod/caches/profiles.ts';
import { setProfile } from '../../vod/user/profile.ts';
import { setFacebook, twitter } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { onClick } from '../../widgets/taps.ts';
import { CONFIG } from '../config.ts';
import { fyn } from '../fyn.ts';
import { picture } from '../pictures.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { showNotification } from '../ui/dialogs/notification.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { act } from '../ui/screen/act.ts';
import { offeredLanguages } from '../ui/words/languages.ts';
import { changePassword } from './password.ts';
import './texts.ts';

/** What belongs to the player's account, and how it is changed. */

export interface AccountEntry {
  id: string;
  label: string;
  value: string;
  /** Says better what the service has to tell first. */
  later?: (say: (value: string) => void) => void;
  press: () => void;
}

/** Somebody has opened the letter that went to the address. */
const CONFIRMED = [2, 3];

const unconfirmed = (email: string): string => `${email} (${string('labelNotValidated')})`;

export function accountEntries(changed: () => void): AccountEntry[] {
  const { email, verified = 0, facebookId, twitterId } = theUser.get();
  const isConfirmed = CONFIRMED.includes(Number(verified));
  const link = (id: unknown): string => string(id ? 'labelConnected' : 'labelConnectNow');
  const all: (AccountEntry | false | undefined)[] = [
    {
      id: 'email',
      label: string('labelEmail'),
      value: email ? (isConfirmed ? email : unconfirmed(email)) : string('labelNotSet'),
      later: (say) =>
        fyn.api.getPending(
          ({ email: pending }) => pending && say(unconfirmed(pending)),
          () => {},
        ),
      press: () => editEmail(changed),
    },
    Boolean(email) && {
      id: 'pass',
      label: string('labelPassword'),
      value: '•'.repeat(8),
      press: () => editPassword(changed),
    },
    { id: 'lang', label: string('labelLanguage2'), value: '', later: tellLanguage, press: chooseLanguage },
    !CONFIG.mobi && {
      id: 'fb',
      label: string('labelFacebook'),
      value: link(facebookId),
      press: linkFacebook,
    },
    { id: 'twitter', label: string('labelTwitter'), value: link(twitterId), press: linkTwitter },
  ];
  return all.filter((entry) => entry !== false && entry !== undefined);
}

function tellLanguage(say: (value: string) => void): void {
  theLanguages.get(
    (languages) =>
      theProfiles.get(theUser.userId, ({ languageId }) =>
        say(languages.find(({ id }) => id === languageId)?.name ?? string('labelNotSet')),
      ),
    () => {},
  );
}

interface Field {
  id: string;
  type: 'email' | 'password';
  label: string;
  value?: string;
}

/** Asks for a few lines, and keeps them until the service has taken them. */
class AccountDialog extends fyn_dialog {
  readonly problem = make('p', 'error');

  protected override create(): void {
    super.create();
    this.element.id = 'settingsEdit';
    this.problem.role = 'alert';
    this.addButton({ id: 'submit', text: string('buttonSubmit') });
  }

  ask(fields: Field[], submit: (values: string[]) => void): this {
    const form = make(
      'form',
      '',
      ...fields.map(
        ({ id, type, label, value = '' }) =>
          html`<label class="field"><span>${label}</span><input id="${id}" type="${type}" value="${value}" autocomplete="${type === 'email' ? 'email' : 'new-password'}"></label>`,
      ),
    );
    this.$body.append(form, this.problem);
    this.submit = () => submit([...form.querySelectorAll('input')].map((input) => input.value));
    this.listenNative(form, 'submit', (event) => {
      event.preventDefault();
      this.submit();
    });
    // Enter sends a form of several fields only where it has a button.
    form.append(Object.assign(make('button', 'hidden'), { type: 'submit' }));
    form.querySelector('input')?.focus();
    return this;
  }

  private submit = (): void => {};

  protected override onAction(): void {
    this.submit();
  }
}

function editEmail(changed: () => void): void {
  const dialog = AccountDialog.on(make('div'), { title: string('titleUpdateEmail') });
  const { email } = theUser.get();
  dialog.ask([{ id: 'email', type: 'email', label: string('textEmail'), value: email }], ([address = '']) =>
    act(dialog, (...answer) => fyn.api.setEmail(address.trim(), ...answer), {
      context: 'Email',
      done: () => {
        dialog.close();
        showNotification({ msg: 'msgValidateEmail', images: [picture('gotMail')] });
        changed();
      },
    }),
  );
}

export function editPassword(changed: () => void): void {
  const dialog = AccountDialog.on(make('div'), { title: string('titleUpdatePass') });
  const fields: Field[] = [
    { id: 'pass', type: 'password', label: string('textNewPassword') },
    { id: 'passConfirm', type: 'password', label: string('textAgain') },
  ];
  dialog.ask(fields, ([typed = '', again = '']) =>
    changePassword(
      [typed, again],
      dialog.whileHere((text: string) => {
        dialog.close();
        smokeySimple(text);
        changed();
      }),
      (text) => {
        dialog.problem.textContent = text;
      },
    ),
  );
}

function chooseLanguage(): void {
  offeredLanguages((languages) => {
    const dialog = fyn_dialog.on(make('div'), { title: string('titleUpdateLang') });
    const list = make('ul', 'rows languages');
    for (const { id, name } of languages) {
      const row = make('li', '', html`<button class="listRow" lang="${id}">${name}</button>`);
      onClick(row, () => {
        dialog.close();
        const question = { title: string('titleChangeLanguage', name), body: string('bodyReloadRequired') };
        confirm(question, () => speak(id));
      });
      list.append(row);
    }
    dialog.element.querySelector('.body')?.append(list);
  });
}

function speak(languageId: string): void {
  setProfile(
    User.instance,
    { languageId },
    () => {
      Utils.languageId(languageId);
      location.reload();
    },
    (status) => Alert.start(string('titleError'), errorText('Profile', status)),
  );
}

function linkFacebook(): void {
  setFacebook(
    User.instance,
    () => smokeySimple(string('msgFbConnected')),
    (status) => status && Alert.start(string('titleError'), errorText('Facebook', status)),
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
