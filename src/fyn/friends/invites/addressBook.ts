/*
 * Shows a checklist of contacts and invites the ticked ones by email or text message.
 * inviteContacts waits for readContacts, then opens an AddressBook dialog with the result, or an
 * alert if there is none. The checkboxes themselves hold the selection, and the dialog reads it
 * back from them when needed. On confirmation, the plug-in's version decides between mail and
 * text, and both pass the finished invitation to the phone.
 */
import { GC } from '../../../core/gc.ts';
import { Utils } from '../../../core/language.ts';
import { path } from '../../../core/path.ts';
import { error, string } from '../../../core/strings.ts';
import { make } from '../../../platform/dom.ts';
import { html } from '../../../platform/markup.ts';
import { callExternal, PLAYER_TIMEOUT } from '../../../platform/outside/callExternal.ts';
import type { PhonePlugin } from '../../../platform/outside/native.ts';
import { settle } from '../../../platform/promises.ts';
import { settings } from '../../../platform/settings.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { Alert } from '../../../widgets/alert.ts';
import { onClick } from '../../../widgets/taps.ts';
import { finishTutorialStep, showTutorial } from '../../doors.ts';
import { fyn } from '../../fyn.ts';
import { getAssetImage } from '../../pictures.ts';
import { type DialogOptions, fyn_dialog } from '../../ui/dialogs/dialog.ts';
import { opening } from '../../ui/screen/opening.ts';
import { type Contacts, dialled, EMAIL_VERSION, readContacts } from './contacts.ts';
import { downloadLink, inviteText, ownDownloadLink } from './invitation.ts';

interface AddressBookOptions extends DialogOptions {
  phone: PhonePlugin;
  contacts: Contacts;
}

const AFTER_CLOSE = 1000;
const nothing = (): void => {};

/** The people in the phone's address book. All selected people are invited together. */
class AddressBook extends fyn_dialog<AddressBookOptions> {
  /**
   * In the same order as contacts.people, because ticked matches boxes and people by index.
   */
  private readonly boxes: HTMLInputElement[] = [];
  private readonly all = make('button', 'button quiet');
  private send: HTMLButtonElement | undefined;

  protected override create(): void {
    super.create();
    this.element.id = 'invite';
    const list = make('ul', 'rows scrollBox');
    for (const { name, number } of this.options.contacts.people) {
      const row = make(
        'label',
        'listRow',
        html`<input type="checkbox"><span class="said">${name}<small>${number}</small></span>`,
      );
      this.boxes.push(...row.querySelectorAll('input'));
      list.append(make('li', '', row));
    }
    this.$body.append(list);
    this.$footer.append(this.all);
    this.send = this.addButton({ id: 'send', text: string('buttonInvite') });
    onClick(this.all, () => this.tickAll());
    // Change events bubble, so one listener on the list serves every row.
    this.listenNative(list, 'change', () => this.count());
    this.count();
  }

  private get ticked(): { name: string; number: string }[] {
    return this.options.contacts.people.filter((_, i) => this.boxes[i]?.checked);
  }

  /**
   * Ticks every box if none is ticked, otherwise clears them: with 2 of 5 ticked, the result is 0.
   * Setting checked from code fires no change event, so count is called directly.
   */
  private tickAll(): void {
    const none = !this.ticked.length;
    for (const box of this.boxes) box.checked = none;
    this.count();
  }

  private count(): void {
    const { length } = this.ticked;
    if (this.send) this.send.disabled = !length;
    this.all.textContent = string(length ? 'buttonClear' : 'buttonSelectAll');
  }

  protected override onAction(): void {
    const { phone } = this.options;
    // Comes before close, so that the step is finished when the closed listener calls
    // showTutorial.
    finishTutorialStep('Invite');
    // readContacts uses the same limit, so from this version on each number field holds an email
    // address. Both checks must change together.
    if (phone.version >= EMAIL_VERSION) this.mail(phone);
    else this.text(phone);
    this.close();
  }

  private mail(phone: PhonePlugin): void {
    // The selection is read before inviteText, whose callback may run after the dialog has closed.
    const bcc = [...new Set(this.ticked.map(({ number }) => number))];
    report({ email: 1, count: bcc.length });
    inviteText('msgEInvite', downloadLink('edownloadUrl'), (body) => {
      // Without a configured mailbox, this list is empty and the letter has only bcc recipients.
      const to = [settings.addressBookMailbox].filter(Boolean);
      const letter = { to, bcc, subject: string('subjectInvite'), body };
      phone.email(letter, nothing, nothing);
    });
  }

  private text(phone: PhonePlugin): void {
    const { locale, countryId, phoneCountryId } = this.options.contacts;
    // If a number occurs twice, it is one person, with the later name.
    const people = new Map(this.ticked.map(({ name, number }) => [dialled(number), name]));
    // Numbers and names come from the same map, so they match by position. "+1 555-0100" and "+1
    // (555) 0100" both become "+15550100" and give one entry.
    const numbers = [...people.keys()];
    report({ sms: 1, count: numbers.length, locale, countryId, phoneCountryId });
    inviteText('msgInvite', ownDownloadLink(), (text) => {
      const names = [...people.values()];
      callExternal(
        (answered) => phone.sms(numbers, names, text, answered(confirmSent), answered(nothing)),
        nothing,
        PLAYER_TIMEOUT,
      );
      // Does not wait for the plug-in's answer, so it also runs if the phone refuses or times out.
      fyn.api.invite(theUser.userId, 'phonenumber', numbers, nothing, nothing);
    });
  }
}

/** Confirms that the text messages were sent. Only for Android, because other phones show the messages. */
function confirmSent(): void {
  if (GC.android) Alert.start('', string('msgInvited'), getAssetImage('info_brown'));
}

/** Reports how the address book is used, but none of its content. */
function report(use: object): void {
  const platform = GC.android ? 'android' : 'ios';
  const about = { ...use, languageId: Utils.languageId(), platform };
  User.instance.post(path`/1/debug/${theUser.userId}`, about, nothing, nothing);
}

/** Lets the player invite people from the phone's address book, if the app can read it. */
export function inviteContacts(): void {
  const { phone } = GC.native;
  const answered = opening();
  const show = answered((contacts?: Contacts) => {
    // An empty list of email contacts still opens the dialog, with its send button disabled.
    if (!phone || !contacts) return void Alert.start('', error('Contact', 404));
    const dialog = AddressBook.on(make('div'), {
      title: string('buttonInvite'),
      simpleClose: false,
      phone,
      contacts,
    });
    dialog.closed.addListener(() => showTutorial(AFTER_CLOSE));
  });
  // The rejection handler drops its argument, because show would take the error for contacts.
  if (phone) settle(readContacts(phone), show, () => show());
  else show();
}
