import { now } from '../../core/clock.ts';
import { theCrons } from '../../core/cron.ts';
import { DAY, date } from '../../core/dates.ts';
import { theDisplays } from '../../vod/caches/profiles.ts';
import { theUser } from '../../vod/users.ts';
import { auditEmail, inviteContacts } from '../doors.ts';
import { fyn } from '../fyn.ts';
import { hasDialog } from '../ui/dialogs/modal.ts';
import { getStaticVars, setStaticVar } from '../ui/screen/deviceSettings.ts';
import { findStep, GUIDE } from './finders.ts';
import { showHint } from './hint.ts';
import { showIntro } from './intro.ts';
import { type Offer, STEPS, type Step } from './steps.ts';
import { showWelcome } from './welcome.ts';

const LATER = 500;
/** By then, most of what a tap has begun is on the screen. */
const AFTER_TAP = 1500;
const GROWN_UP = 18;
/** They need the list of strangers, which the young do not get. */
const STRANGERS: Step[] = ['ShowOnlineUsers', 'ShowOnlineUsers2', 'ShowOnlineUsers3', 'ShowOnlineUsers4'];

/** Leads a newcomer one step at a time: whatever has changed on the screen asks for the next one. */
class Tutorial {
  private readonly steps = new Set<Step>();
  /** Comes next, wherever the player is. */
  private chained: Offer | undefined;
  /** The player has seen the address book: once a visit is enough. */
  private invited = false;
  /** Whom the game has asked for an address. */
  private readonly asked = new Set<string>();

  constructor() {
    getStaticVars(({ tutor = '' }) => {
      for (const id of tutor.split(',')) {
        const step = id ? STEPS[Number(id)] : undefined;
        if (step) this.steps.add(step);
      }
    });
    // Whatever the player does may be what another step waits for.
    if (isNewcomer()) document.addEventListener('gc.drag.click', () => showTutorial(AFTER_TAP));
  }

  completed = (step: Step): boolean =>
    this.steps.has(step) || (STRANGERS.includes(step) && !mayMeet()) || (step === 'Invite' && this.invited);

  /** Remembers that a step is done, also after a reload. */
  set(step: Step): void {
    this.steps.add(step);
    const ids = STEPS.flatMap((one, id) => (this.steps.has(one) ? [id] : []));
    setStaticVar('tutor', ids.join(','));
  }

  next(): void {
    if (!isNewcomer()) return void this.askForAddress();
    const { chained } = this;
    this.chained = undefined;
    if (chained && !this.completed(chained.step)) return this.show(chained);
    if (isHome() && !this.completed('Intro')) {
      if (!hasDialog()) showIntro(() => this.end('Intro'));
      return;
    }
    if (this.steps.has('ShowOnlineUsers2') && this.askForAddress()) return;
    const offer = findStep(this.completed);
    if (offer) this.show(offer);
  }

  private show(offer: Offer): void {
    if (offer.step === 'Welcome') return showWelcome(() => this.end('Welcome'));
    showHint(offer, (followed) => {
      if (offer.step === 'Invite' && followed) {
        // It is done when somebody has been invited.
        this.invited = true;
        return void inviteContacts();
      }
      if (offer.step === 'AskForHelp') this.chained = GUIDE;
      this.end(offer.step);
    });
  }

  /** Without one that is confirmed, a farm can be lost. Once a visit is enough, for who would rather play. */
  private askForAddress(): boolean {
    const { userId, hasConfirmedEmail } = theUser;
    if (!userId || hasConfirmedEmail || this.asked.has(userId) || !isHome() || hasDialog()) return false;
    this.asked.add(userId);
    auditEmail();
    return true;
  }

  private end(step: Step): void {
    this.set(step);
    showTutorial(LATER);
  }
}

let theTutorial: Tutorial | undefined;

const isHome = (): boolean => /^(#\/)?$/.test(location.hash);

/** Accounts of the last seven days, and whoever asks for it in the page's address. */
function isNewcomer(): boolean {
  const { userId, created } = theUser.get();
  if (!userId) return false;
  const asked = fyn.theGame?.url.query.tutor;
  return asked === '1' || asked === true || date(created).getTime() + 7 * DAY > now();
}

function mayMeet(): boolean {
  const { birthday } = theDisplays.getFromCache(theUser.userId, true) ?? {};
  if (!birthday) return false;
  const grown = new Date(birthday);
  grown.setFullYear(grown.getFullYear() + GROWN_UP);
  return grown.getTime() <= now();
}

/** Remembers a step that the player has done without being led. */
export function finishTutorialStep(step: Step): void {
  theTutorial ??= new Tutorial();
  theTutorial.set(step);
}

/** Shows the next step of the tutorial, when one is due. */
export function showTutorial(delay = 0): void {
  if (fyn.theGame?.url.query.rewardedVideo !== undefined) return;
  theCrons.stop('tutorial');
  theCrons.once(
    'tutorial',
    () => {
      theTutorial ??= new Tutorial();
      theTutorial.next();
    },
    delay,
  );
}
