import { retryWhenOnline } from '../../core/connection.ts';
import { type ApiError, mayHaveWorked } from '../../core/http.ts';
import { Utils } from '../../core/language.ts';
import { below, type Path, path } from '../../core/path.ts';
import { error as errorText, string, type TextKey } from '../../core/strings.ts';
import { failureText } from '../../kp/errors.ts';
import { page, safeUrl } from '../../platform/address.ts';
import { make } from '../../platform/dom.ts';
import { createImage } from '../../platform/images.ts';
import { html } from '../../platform/markup.ts';
import { type NamedId, theCountries } from '../../vod/caches/names.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import type { Transaction } from '../../vod/user/payments.ts';
import { setPhone } from '../../vod/user/profile.ts';
import { User } from '../../vod/user/user.ts';
import { theUser } from '../../vod/users.ts';
import { Alert } from '../../widgets/alert.ts';
import { busy, busyEvenIfClosed, isBusy, showBusy } from '../../widgets/busy.ts';
import { onEnter } from '../../widgets/enterKey.ts';
import type { PricePoint } from '../api/endpoints/store.ts';
import { type Payment, startPayment } from '../api/payment.ts';
import { showWallet } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { getUrlPrefix } from '../host.ts';
import { announcePayment } from '../models/gameEvents.ts';
import { notifyOtherTabs } from '../models/otherTabs.ts';
import { theWallet } from '../models/wallet.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { type DialogOptions, fyn_dialog } from '../ui/dialogs/dialog.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { closeWhenPaid } from '../ui/money/closeWhenPaid.ts';
import { type DeviceSettings, delStaticVar, setStaticVar } from '../ui/screen/deviceSettings.ts';
import { onError } from '../ui/screen/failures.ts';
import { opening } from '../ui/screen/opening.ts';
import { translateCountries } from '../ui/words/countries.ts';
import { showPaymentError } from './payments.ts';
import type { WalletView } from './walletView.ts';
import './texts.ts';

/**
 * Payments for credits by phone bill. The player verifies their phone number first, and a payment may require a PIN.
 */

const PHONE_VERIFIED = 1;
const POLL = 2000;
export const NEEDS_PIN = 3019;
const NEEDS_VISIT = 3028;

export function hasPhone(): boolean {
  const { phonenumber, verified = 0 } = theUser.get();
  return Boolean(phonenumber && verified & PHONE_VERIFIED);
}

interface EntryOptions extends DialogOptions {
  description: TextKey;
  hint: string;
  countries: NamedId[];
  /** Preselected country. */
  countryId: string;
}

/** Asks for a phone number or a PIN, and stays open until the server has accepted it. */
class PhoneDialog extends fyn_dialog<EntryOptions> {
  static override defaults = {
    ...fyn_dialog.defaults,
    simpleClose: false,
    countries: [] as NamedId[],
    countryId: '',
  };
  readonly field = make('input', 'searchField');
  private readonly country = make('select', 'searchField');
  private readonly error = make('p', 'error');
  send = (_typed: string, _button: string): void => {};

  protected override create(): void {
    super.create();
    const { description, hint, countries, countryId } = this.options;
    // Lets the phone suggest its own number, or the PIN from a text message.
    const autocomplete: AutoFill = countries.length ? 'tel-national' : 'one-time-code';
    Object.assign(this.field, { placeholder: hint, inputMode: 'numeric', ariaLabel: hint, autocomplete });
    const choices = countries.map(
      ({ id, code = '', name }) =>
        html`<option value="${code}" ${id === countryId && 'selected'}>${string('labelCode', code, name)}</option>`,
    );
    this.country.append(...make('div', '', html`${choices}`).childNodes);
    this.$body.append(make('p', '', string(description)));
    if (countries.length) this.$body.append(this.country, this.withCode());
    else this.$body.append(this.field);
    this.$body.append(this.error);
    this.error.role = 'alert';
    const submit = (): void => {
      if (!isBusy(this)) this.onAction('submit');
    };
    this.listenNative(this.field, 'keydown', onEnter(submit));
  }

  /** Returns the field, preceded by the calling code of the selected country. */
  private withCode(): HTMLElement {
    const code = make('span', 'countryCode');
    const showCode = (): void => {
      code.textContent = this.country.value && `(+${this.country.value})`;
    };
    showCode();
    this.listenNative(this.country, 'change', showCode);
    const line = make('div', 'phoneNumber');
    line.append(code, this.field);
    return line;
  }

  /** The phone number with its country calling code. */
  get number(): string {
    return this.country.value + this.field.value.trim().replace(/^0+/, '');
  }

  refuse(context: string, status: number, error?: ApiError): void {
    this.error.textContent = failureText(context, status, error);
  }

  protected override onAction(id: string): void {
    this.error.textContent = '';
    this.send(this.field.value.trim(), id);
  }
}

/** Registers the player's phone number. The server sends a PIN to it. */
export function enterPhone(): void {
  const open = opening()((countryId: string | undefined, countries: NamedId[]) => {
    const dialog = PhoneDialog.on(make('div', 'phoneDlg'), {
      title: string('text_Phonenumber'),
      description: 'msgVerifyPhone1',
      hint: 'XXXXXXXXXX',
      countries,
      countryId,
      buttons: [{ id: 'submit', text: string('buttonNext') }],
    });
    dialog.send = () => {
      const { number } = dialog;
      if (!/^\d{7,25}$/.test(number)) return dialog.refuse('Phone', 400);
      const answered = busy(dialog);
      const sent = (): void => {
        dialog.close();
        confirmPhone(number);
      };
      setPhone(
        User.instance,
        number,
        answered(sent),
        answered((status, error) => dialog.refuse('Phone', status, error)),
      );
    };
  });
  theDisplays.get(theUser.userId, ({ countryId }) =>
    theCountries.get(
      (countries) => open(countryId, translateCountries(countries)),
      () => open(countryId, []),
    ),
  );
}

/**
 * Asks for the PIN that was sent to the phone. The number is saved, so that this can continue after a restart of the
 * game.
 */
function confirmPhone(phonenumber: string): void {
  setStaticVar('pin', phonenumber);
  setStaticVar('asker', theUser.userId);
  const dialog = PhoneDialog.on(make('div', 'phoneDlg'), {
    title: string('text_Pin'),
    description: 'msgVerifyPhone2',
    hint: string('text_Pin'),
    buttons: [
      { id: 'submit', text: string('buttonVerify') },
      { id: 'send', text: string('buttonResend'), quiet: true },
    ],
  });
  dialog.closed.addListener(() => delStaticVar('pin'));
  dialog.send = (pin, button) => {
    if (button === 'send') {
      const answered = busy(dialog);
      setPhone(
        User.instance,
        phonenumber,
        answered(() => smokeySimple(string('msgPinSent'))),
        answered((status, error) => dialog.refuse('Phone', status, error)),
      );
      return;
    }
    if (!pin) return dialog.refuse('Pin', 400);
    const answered = busyEvenIfClosed(dialog);
    const proceed = dialog.whileAlive(() => {
      dialog.close();
      showWallet();
    });
    const confirmed = (): void => {
      theUser.update({ phonenumber, verified: (theUser.get().verified ?? 0) | PHONE_VERIFIED });
      proceed();
    };
    const refused = (status: number): void => dialog.refuse('Pin', status);
    // The browser may repeat a request whose response was lost, and the server accepts each PIN only once. So check
    // whether the number is already verified.
    const checkNumber = (status: number): void => {
      const answeredCheck = busy(dialog);
      const onUser = (): void =>
        hasPhone() && theUser.get().phonenumber === phonenumber ? confirmed() : refused(status);
      theUser.me(
        theUser.get().apiKey ?? undefined,
        answeredCheck(onUser),
        answeredCheck(() => refused(status)),
      );
    };
    User.instance.post(path`/1/updates/${pin}`, {}, answered(confirmed), answered(checkNumber));
  };
}

const transactionsPath = (): Path => path`/1/transactions/${theUser.userId}`;

/** Charges a credit pack to the phone bill. */
export function payByPhone(view: WalletView, price: PricePoint): void {
  const { purchaseKey, finalPrice = '', currency = '', points, instruction } = price;
  if (!hasPhone()) {
    view.close();
    return enterPhone();
  }
  if (instruction) return void Alert.start('', instruction, createImage('info_brown'));
  const send = (): void => {
    const endBusy = showBusy(view);
    const order = {
      oneClick: 1 as const,
      purchaseKey,
      redirect: getUrlPrefix(),
      languageId: Utils.languageId(),
    };
    fyn.api.payByPhone(
      theUser.userId,
      order,
      ({ guid }) => {
        endBusy();
        smokeySimple(string('paypalStatus202'));
        followPayment(guid, price);
      },
      (error) => {
        endBusy();
        const showFailure = (failure: ApiError): void =>
          void Alert.start(string('titleBilling'), failureText('Billing', failure.status ?? 0, failure));
        showPaymentError(error, showFailure);
      },
    );
  };
  if (!fyn.theGame?.carrierConfigs.confirmPurchase) return send();
  const body = string('confirmPurchase', finalPrice, currency, points);
  closeWhenPaid(confirm({ body, yesString: 'buttonPurchase' }, send));
}

interface WaitOptions extends DialogOptions {
  guid: string;
}

/** Polls the status of a payment until it succeeds or fails. */
class WaitTransaction extends fyn_dialog<WaitOptions> {
  static override defaults = { ...fyn_dialog.defaults, simpleClose: false };
  price: PricePoint | undefined;
  private paused = false;

  protected override create(): void {
    super.create();
    this.setTitle(string('labelTransaction'));
    this.$body.append(make('p', '', string('paypalStatus202')));
    this.every(() => this.check(), POLL);
  }

  private check(): void {
    if (this.paused) return;
    this.paused = true;
    User.instance.get<Transaction>(
      below(transactionsPath())`?guid=${this.options.guid}`,
      this.whileAlive((transaction) => this.handleTransaction(transaction)),
      this.whileAlive((status) => {
        // A lost connection, a server error or a response that a proxy has replaced says nothing about the payment.
        // Reported as a failure, it would make the player pay twice.
        if (status < 400 || status >= 500) this.paused = false;
        else this.fail(status);
      }),
    );
  }

  private handleTransaction({ response, action, render }: Transaction): void {
    if (response === 200) return this.succeed();
    if (response !== 202 && response !== 406) return this.fail(response);
    const address = action === NEEDS_VISIT && safeUrl(render);
    if (address) {
      // The browser may restore this page from its back/forward cache. Polling continues then.
      const resumePolling = (): void => {
        this.paused = false;
      };
      addEventListener('pageshow', resumePolling, { once: true });
      page.go(address);
    } else if (action === NEEDS_PIN) this.askForPin();
    else this.paused = false;
  }

  private succeed(): void {
    const { price } = this;
    if (price) {
      const { finalPrice = '', currency = '', points } = price;
      Alert.start(
        '',
        string('msgPurchaseSuccess', finalPrice, currency, points),
        createImage('icon_credits'),
      );
    } else smokeySimple(string('msgBillingSuccess'));
    announcePayment();
    theWallet.refresh();
    notifyOtherTabs();
    this.close();
  }

  private fail(status: number): void {
    Alert.start(string('titleBilling'), errorText('Billing', status));
    this.close();
  }

  /** Asks for the PIN. Polling continues once the PIN is sent or the dialog is closed. */
  private askForPin(): void {
    const { guid } = this.options;
    setStaticVar('wpin', guid);
    setStaticVar('asker', theUser.userId);
    const dialog = PhoneDialog.on(make('div', 'phoneDlg'), {
      title: string('text_Pin'),
      description: 'msgWalletPin',
      hint: string('text_Pin'),
      buttons: [{ id: 'submit', text: string('buttonComplete') }],
    });
    dialog.closed.addListener(() => {
      delStaticVar('wpin');
      this.paused = false;
    });
    dialog.send = (pin) => {
      if (!pin) return dialog.refuse('Pin', 400);
      const answered = busyEvenIfClosed(dialog);
      const done = answered(() => dialog.close());
      const refused = answered((status: number, error: ApiError) => dialog.refuse('Pin', status, error));
      const send = (payment: Payment): void => {
        // The PIN may have arrived although its response was lost.
        const checkPin = (status: number, error: ApiError): void => {
          const again = (): void => checkPin(status, error);
          User.instance.get<Transaction>(
            below(transactionsPath())`?guid=${guid}`,
            ({ action }) => {
              if (action !== NEEDS_PIN) return done();
              // Without a response, the PIN may still arrive, so the payment stays pending for a minute, even if the
              // player then enters a wrong one.
              if (!mayHaveWorked(error)) payment.end();
              refused(status, error);
            },
            (checkStatus) => (checkStatus >= 500 ? retryWhenOnline(again) : refused(status, error)),
          );
        };
        User.instance.put(below(transactionsPath())`/${guid}/pin`, pin, done, checkPin);
      };
      startPayment('bill', send, answered(onError()), guid);
    };
  }
}

/** Continues a PIN entry or a payment that was interrupted when the game ended. */
export function resumePayment({ pin, wpin }: Pick<DeviceSettings, 'pin' | 'wpin'>): void {
  if (pin) confirmPhone(pin);
  else if (wpin) followPayment(wpin);
}

export function followPayment(guid: string, price?: PricePoint): WaitTransaction {
  const dialog = WaitTransaction.on(make('div'), { guid });
  dialog.price = price;
  return dialog;
}
