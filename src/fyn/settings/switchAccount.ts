import type { ApiError } from '../../core/http.ts';
import { string } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { make, remove } from '../../platform/dom.ts';
import { html } from '../../platform/markup.ts';
import { privateCaches } from '../../vod/cache.ts';
import { http } from '../../vod/http.ts';
import { localStorage } from '../../vod/storage.ts';
import { Tuber } from '../../vod/tuber.ts';
import { login } from '../../vod/user/signIn.ts';
import { User } from '../../vod/user/user.ts';
import { forThisPlayer, theUser } from '../../vod/users.ts';
import { busyEvenIfClosed } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { GamesId } from '../api/records.ts';
import { fyn } from '../fyn.ts';
import { theApiKeys } from '../models/apiKeys.ts';
import { getFriendlyDisplays } from '../models/blocks.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { fyn_dialog } from '../ui/dialogs/dialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { fyn_portrait } from '../ui/players/portrait.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { SettingsEdit } from './editForm.ts';
import './texts.ts';

/** Including the current one. */
const MAX_ACCOUNTS = 9;
/** Storage keys of the session itself, which must not be overwritten. */
const SESSION = ['user', 'owner', 'apiKeys'];

type Names = Record<GamesId, { display: string }>;

const others = (): GamesId[] => theApiKeys.listUsers().filter((userId) => userId !== theUser.userId);

/** Lets the player switch to another account on this device. If there is none, they can add one. */
export function showSwitchableAccounts(): void {
  const userIds = others();
  const answered = opening();
  if (!userIds.length) answered(addAccount)();
  else
    getFriendlyDisplays(
      userIds,
      answered((names) => AccountList.on(make('div'), { names })),
    );
}

/** The other accounts on this device. A tap switches to one of them. */
class AccountList extends fyn_dialog<fyn_dialog['options'] & { names: Names }> {
  private readonly list = make('ul', 'rows');

  protected override create(): void {
    super.create();
    const { names } = this.options;
    const userIds = Object.keys(names);
    this.element.id = 'switchAccount';
    this.setTitle(string('titleSwitchAccount'));
    this.list.append(...userIds.map((userId) => this.row(userId, names[userId]?.display ?? '')));
    this.$body.append(this.list);
    this.addButton({ id: 'btnAddAccount', text: string('labelAddAccount') });
    if (userIds.length > 1)
      this.addButton({ id: 'btnRemoveAll', text: string('buttonRemoveAll'), quiet: true });
  }

  private row(userId: GamesId, name: string): HTMLElement {
    const face = make('canvas');
    const enter = make('button', 'account', face, make('b', 'said', html`<bdi>${name}</bdi>`));
    const forget = make('button', 'forget', html`<i class="fi-x"></i>`);
    const row = make('li', 'listRow', enter, forget);
    forget.ariaLabel = string('labelRemoveAccount', name);
    fyn_portrait.on(face, { userId });
    // The name beside the picture is enough for screen readers.
    face.ariaHidden = 'true';
    onClick(enter, () => this.enter(userId));
    onClick(forget, () => {
      theApiKeys.del(userId);
      remove(row);
      if (!others().length) this.close();
    });
    return row;
  }

  private enter(userId: GamesId): void {
    const apiKey = theApiKeys.getFromCache(userId) ?? undefined;
    changePlayer(this, {
      signIn: (success, fail) => {
        const found: Parameters<typeof theUser.me>[1] = (user) => {
          User.instance.signedIn(user);
          success();
        };
        theUser.me(apiKey, found, (error = {}) => fail(error));
      },
      refused: (error) => {
        if (error.status !== 401) return onError('Login')(error.status ?? 0, error);
        theApiKeys.del(userId);
        this.close();
        addAccount();
        smokeySimple(string('bodySwitchAccountAuthFailed'));
      },
    });
  }

  protected override onAction(id: string): void {
    if (id === 'btnAddAccount') {
      if (theApiKeys.listUsers().length < MAX_ACCOUNTS) addAccount();
      else smokeySimple(string('msgSwitchAccountMaxReached'));
      return;
    }
    confirm({ title: string('msgConfirmRemoveAllSwitchableAccounts') }, () => {
      theApiKeys.reset();
      this.close();
    });
  }
}

/** Adds an account by signing in with its email address and password. */
function addAccount(): void {
  const form = SettingsEdit.on(make('div'), {
    title: string('titleAlternateAccountLogin'),
    description: string('bodyAddAccount'),
    button: string('buttonLogin'),
    email: true,
    pass: true,
  });
  form.element.id = 'alternateAccountLogin';
  form.submitted.addListener(({ email, pass }) =>
    changePlayer(form, {
      signIn: (success, fail) =>
        login(
          User.instance,
          email,
          pass,
          () => success(),
          (status, error) => fail({ ...error, status }),
        ),
      entered: () => reportAccounts(),
      refused: (error) => form.showErrors(failureText('Login', error.status ?? 0, error)),
    }),
  );
}

interface Change {
  signIn(success: () => void, fail: (error: ApiError) => void): void;
  entered?(): void;
  refused(error: ApiError): void;
}

/**
 * Switches to another player. Until their sign-in succeeds, only the message channel is closed. Its messages are
 * delivered when the current player returns.
 */
function changePlayer(layer: fyn_dialog, { signIn, entered, refused }: Change): void {
  const answered = busyEvenIfClosed(layer);
  const listening = Tuber._started;
  // The key may have been renewed since the game started.
  if (http.apiKey) theApiKeys.set(theUser.userId, http.apiKey);
  Tuber.stop();
  signIn(
    answered(() => {
      fyn.theGame?.changePlayer();
      fyn.api.getSession(
        forThisPlayer(({ client }) => storeSettings(client)),
        () => {},
      );
      entered?.();
    }),
    answered((error) => {
      if (listening) Tuber.start();
      refused(error);
    }),
  );
}

/** Stores the settings that the player has changed on other devices. */
function storeSettings(values: Record<string, unknown>): void {
  const own = new Set([...SESSION, ...privateCaches().map(({ _key }) => _key)]);
  for (const [key, value] of Object.entries(values)) if (!own.has(key)) localStorage.setItem(key, value);
}

/** Tells the server which accounts are used on the same device. */
const reportAccounts = (): void =>
  fyn.api.trackSwitchableAccounts(
    Object.fromEntries(others().map((userId) => [userId, 1])),
    () => {},
    onError(),
  );
