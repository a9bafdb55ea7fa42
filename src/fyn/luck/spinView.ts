import { string } from '../../core/strings.ts';
import { _stack } from '../../kp/errors.ts';
import { make, remove } from '../../platform/dom.ts';
import { busy, isBusy } from '../../widgets/busy.ts';
import { onClick } from '../../widgets/taps.ts';
import type { SpinLoot, Spins } from '../api/endpoints/events.ts';
import { showInvites } from '../doors.ts';
import { refreshWallet } from '../models/resync.ts';
import { theSpins } from '../models/social.ts';
import { setPictureVariables } from '../pictures.ts';
import { showError } from '../ui/screen/failures.ts';
import { mainArea, Screen } from '../ui/screen/screen.ts';
import { showDailyReward } from './dailyReward.ts';
import { showPayTable } from './payTable.ts';
import { checkRate } from './rating.ts';
import { fyn_loots } from './reveal.ts';
import { fyn_silo } from './silo.ts';
import { spin } from './spins.ts';
import { fyn_hay } from './superSpins.ts';
import './texts.ts';

const NONE: Spins = { daily: 0, super: 0, next: 0 };

/** The mascot's slot machine, with one spin a day, and super spins that always win. */
class fyn_dov extends Screen {
  private spins = NONE;
  private silo!: fyn_silo;
  private hay!: fyn_hay;

  protected override create(): void {
    super.create();
    this.setTitle(string('labelSpin'));
    this.withPictures('spin', () => this.open());
  }

  private open(): void {
    _stack.add('init dov');
    const { element } = this;
    const [silo, hay] = [make('div'), make('div')];
    const paytable = make('button', 'paybutton', string('buttonPaytable'));
    element.id = 'dov';
    setPictureVariables(element, 'dovBG', 'paybutton');
    this.draw(silo, hay, paytable);
    _stack.add('create silo');
    this.silo = fyn_silo.on(silo);
    _stack.add('create hay');
    this.hay = fyn_hay.on(hay);
    this.silo.pulled.addListener(() => this.play());
    this.silo.due.addListener(() => {
      theSpins.invalidate();
      this.refresh();
    });
    this.hay.turned.addListener(() => this.show());
    _stack.add('create pay');
    onClick(paytable, () => showPayTable());
    this.refresh(() => {
      if (this.spins.daily) showDailyReward();
    });
  }

  /** Loads the available spins. The player cannot play until they are known. */
  private refresh(shown: () => void = () => {}): void {
    _stack.add('refresh');
    const answered = busy(this);
    theSpins.get(
      answered((spins) => {
        this.spins = { ...NONE, ...spins };
        this.show();
        shown();
      }),
      answered((error) => {
        this.spins = NONE;
        this.show();
        showError('Slots', error, () => this.refresh());
      }),
    );
  }

  private show(): void {
    const { spins, silo, hay } = this;
    hay.show(spins.super);
    silo.show(spins.daily, hay.isOn);
    silo.countTo(spins.next);
  }

  private play(): void {
    if (isBusy(this)) return;
    const { silo, hay } = this;
    const isSuper = hay.isOn;
    const kind = isSuper ? 'super' : 'daily';
    if (!this.spins[kind]) return void showInvites();
    const stopped = silo.roll(isSuper ? 1 : 3);
    hay.element.inert = true;
    spin(kind, (loot) => {
      // Updates the balance after all prizes are shown, or as soon as the player leaves.
      const settle = loot ? this.addCleanup(() => refreshWallet()) : () => {};
      silo.stopAt(loot);
      void stopped.then(() => {
        hay.element.inert = false;
        if (loot) this.reveal(loot, isSuper, settle);
        else this.refresh();
      });
    });
  }

  private reveal(loot: SpinLoot[], isSuper: boolean, settle: () => void): void {
    const layer = make('div');
    this.addCleanup(() => remove(layer));
    fyn_loots.on(layer, { loot, isSuper }).closed.addListener(
      this.whileAlive(() => {
        settle();
        this.refresh();
        checkRate();
      }),
    );
  }
}

export const showSpin = (): void => void fyn_dov.on(mainArea());
