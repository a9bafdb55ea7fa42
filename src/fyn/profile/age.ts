import { now } from '../../core/clock.ts';
import { DAY, toAge } from '../../core/dates.ts';
import { string } from '../../core/strings.ts';
import { Signal } from '../../platform/signal.ts';
import { fyn_textbox, type TextboxOptions } from '../ui/controls/fields.ts';
import { confirm } from '../ui/dialogs/confirm.ts';
import { smokeySimple } from '../ui/dialogs/toast.ts';
import { dayInWords } from '../ui/words/durations.ts';
import './texts.ts';

interface AgeOptions extends TextboxOptions {
  birthday?: string;
}

/** Years. The highest age that anybody has reached. */
const OLDEST = 122;

/** Asks for the player's birthday, which can be set only once. After that, it shows their age. */
export class fyn_age extends fyn_textbox<AgeOptions> {
  /** Raised when the player has confirmed a date that cannot be changed later. */
  readonly agreed = new Signal<string>();
  private asking = false;

  protected override create(): void {
    const { options, input } = this;
    const { birthday } = options;
    const age = toAge(birthday);
    const label = string(age === undefined ? 'labelAge' : 'labelAgeGiven');
    Object.assign(options, { label, icon: 'calendar', target: () => input.blur() });
    if (age !== undefined) options.text = string('labelYearsOld', { age });
    else options.type = 'date';
    super.create();
    if (age !== undefined) return this.lock();
    input.max = new Date(now() - DAY).toISOString().slice(0, 10);
    // On touch screens, the date picker reports complete dates. A typed date is complete when the player leaves the
    // field.
    const isPicker = matchMedia('(pointer: coarse)').matches;
    this.listenNative(input, isPicker ? 'change' : 'blur', () => this.ask());
  }

  private ask(): void {
    const day = this.text();
    if (!day || this.asking) return;
    const age = toAge(day) ?? 0;
    if (age < 1 || age > OLDEST) return smokeySimple(string('errorBirthday'));
    this.asking = true;
    const question = confirm(
      { body: string('qSetBirthday', dayInWords(day)), yesString: 'buttonYes', noString: 'buttonNo' },
      () => {
        this.set(day);
        this.agreed.publish(day);
      },
    );
    question.closed.addListener(() => {
      this.asking = false;
      // A date that was not confirmed must not look as if it had been saved.
      this.set('');
    });
  }
}
