import { GC } from '../../../core/gc.ts';
import { error, string, type TextKey } from '../../../core/strings.ts';
import { escapeUrl } from '../../../platform/address.ts';
import { make } from '../../../platform/dom.ts';
import type { Wrap } from '../../../platform/latest.ts';
import { html } from '../../../platform/markup.ts';
import { callExternal, PLAYER_TIMEOUT } from '../../../platform/outside/callExternal.ts';
import { facebookSdk } from '../../../platform/outside/facebook.ts';
import { nativeCall } from '../../../platform/outside/native.ts';
import { settings } from '../../../platform/settings.ts';
import { theDisplays } from '../../../vod/caches/profiles.ts';
import { Facebook } from '../../../vod/facebook.ts';
import { isRecord } from '../../../vod/merge.ts';
import { setFacebookId, tweet, twitter } from '../../../vod/user/signIn.ts';
import { User } from '../../../vod/user/user.ts';
import { theUser } from '../../../vod/users.ts';
import { Alert } from '../../../widgets/alert.ts';
import { busy, busyEvenIfClosed } from '../../../widgets/busy.ts';
import { onClick } from '../../../widgets/taps.ts';
import { CONFIG } from '../../config.ts';
import { fyn } from '../../fyn.ts';
import { picture, withPictures } from '../../pictures.ts';
import { fyn_dialog } from '../../ui/dialogs/dialog.ts';
import { opening } from '../../ui/screen/opening.ts';
import { inviteContacts } from './addressBook.ts';
import { EMAIL_VERSION } from './contacts.ts';
import {
  createToken,
  downloadLink,
  inviteText,
  type LinkKind,
  makeLink,
  ownDownloadLink,
} from './invitation.ts';

interface Channel {
  label: TextKey;
  image: string;
  shown: () => boolean;
  send: (dialog: fyn_invites) => void;
}

const always = (): boolean => true;
const nothing = (): void => {};
/** Not every operator of the game has a Facebook app. */
const hasFacebook = (): boolean => !CONFIG.mobi && Boolean(GC.native.ready || Facebook.appId);

/** Ways to invite people who do not play yet. */
const CHANNELS: Channel[] = [
  { label: 'buttonTwitter', image: 'iconTW', shown: always, send: byTwitter },
  { label: 'buttonSms', image: 'invSms', shown: () => Boolean(GC.native.ready), send: bySms },
  { label: 'buttonEmail', image: 'invEmail', shown: always, send: byEmail },
  { label: 'buttonFacebook', image: 'invFB', shown: hasFacebook, send: byFacebook },
];

class fyn_invites extends fyn_dialog {
  protected override create(): void {
    super.create();
    this.element.id = 'invites';
    for (const { label, image, shown, send } of CHANNELS) {
      if (!shown()) continue;
      const row = make('button', 'listRow', html`${picture(image)}<b class="said">${string(label)}</b>`);
      onClick(row, () => send(this));
      this.$body.append(row);
    }
  }
}

/**
 * Opens the ways to invite people. Their pictures belong to the same group as those of the spins, which link to this
 * dialog.
 */
export const showInvites = (): void =>
  withPictures(
    'spin',
    opening()(() => void fyn_invites.on(make('div'), { title: string('titleInvites') })),
  );

/** Creates the link for an invitation, or shows why that failed. */
function withLink(dialog: fyn_invites, kind: LinkKind, download: string, send: (url: string) => void): void {
  if (CONFIG.me) return send(download);
  const answered = busy(dialog);
  const context = kind === 'card' ? 'Token' : 'Invite';
  makeLink(
    kind,
    answered(send),
    answered((status) => {
      dialog.close();
      Alert.start(string('titleError'), error(context, status));
    }),
  );
}

function byEmail(dialog: fyn_invites): void {
  const { phone, mailForm } = GC.native;
  if (phone && phone.version >= EMAIL_VERSION) {
    dialog.close();
    return inviteContacts();
  }
  withLink(dialog, 'game', downloadLink('edownloadUrl'), (url) =>
    inviteText('msgInvite', url, (body) => {
      dialog.close();
      const subject = string('subjectInvite');
      if (mailForm) mailForm({ to: settings.inviteMailbox, subject, body }, nothing);
      else window.open(mailAddress(subject, body), '_self');
    }),
  );
}

const mailAddress = (subject: string, body: string): string =>
  `mailto:?Subject=${escapeUrl(subject)}&Body=${escapeUrl(body)}`;

function bySms(dialog: fyn_invites): void {
  withLink(dialog, 'game', downloadLink('downloadUrl'), (url) =>
    inviteText('msgInvite', url, (text) => {
      dialog.close();
      const { textForm } = GC.native;
      if (textForm) textForm('', text, nothing);
      else nativeCall()?.(nothing, nothing, 'SendSms', 'OpenSms', ['', text]);
    }),
  );
}

/** Players without a connected Twitter account connect one first. */
function byTwitter(dialog: fyn_invites): void {
  const me = User.instance;
  const refused = (status: unknown): void => {
    // Without a status, the player has cancelled.
    if (status !== undefined) Alert.start(string('titleError'), error('Twitter', Number(status)));
  };
  const write = (): void =>
    withLink(dialog, 'card', ownDownloadLink(), (url) =>
      inviteText('msgInvite', url, (text) => {
        dialog.close();
        tweet(me, text, () => Alert.start(string('titleSuccess'), string('msgTwitterSuccess')), refused);
      }),
    );
  if (theUser.get().twitterId) return write();
  const answered = busy(dialog);
  twitter(me, answered(write), answered(refused), { action: 'add' });
}

/** Players without a connected Facebook account connect one first. */
function byFacebook(dialog: fyn_invites): void {
  const answered = busyEvenIfClosed(dialog);
  const refused = answered(
    dialog.whileAlive((status: unknown) => {
      // Without a status, the player has cancelled.
      const code = Number(status);
      if (code) Alert.start(string('titleFacebook'), error('Facebook', code));
    }),
  );
  const ask = dialog.whileAlive(() => askOnFacebook(dialog, answered));
  const link = (accessToken: string): void => {
    setFacebookId(User.instance, accessToken, nothing, nothing);
    ask();
  };
  Facebook.initialize(
    () => (theUser.get().facebookId ? ask() : Facebook.login(dialog.whileAlive(link), refused)),
    () => refused(503),
  );
}

/**
 * Lets the player choose friends on Facebook. The server stores the invitations, so that it recognises these friends
 * when they join.
 */
function askOnFacebook(dialog: fyn_invites, answered: Wrap): void {
  const invite = answered((answer: unknown) => {
    dialog.close();
    const { request: token, to } = isRecord(answer) ? answer : {};
    if (typeof token !== 'string' || !Array.isArray(to)) return;
    createToken(token, to.length, nothing, nothing);
    fyn.api.invite(theUser.userId, 'facebook', to.map(String), nothing, nothing);
  });
  theDisplays.get(theUser.userId, ({ display = '' }) => {
    const request = { method: 'apprequests', message: string('msgInviteFB', { display }), frictionless: '1' };
    const options = GC.native.ready ? request : { ...request, display: 'popup' };
    callExternal(
      (untilTimeout) => facebookSdk()?.ui(options, untilTimeout(invite)),
      answered(nothing),
      PLAYER_TIMEOUT,
    );
  });
}
