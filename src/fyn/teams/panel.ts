import { string } from '../../core/strings.ts';
import { type Content, make, setContent } from '../../platform/dom.ts';
import { Widget } from '../../platform/widget.ts';
import { retryButton } from '../ui/controls/buttons.ts';

/** Loads the data of a panel. The content is created only if the panel still exists. */
type PanelLoad = (show: (content: () => Content) => void, fail: () => void) => void;

class Panel extends Widget<{ load: PanelLoad }> {
  protected override create(): void {
    super.create();
    this.load();
  }

  private load(): void {
    this.element.ariaBusy = 'true';
    setContent(this.element, make('p', 'emptyList', string('labelLoading')));
    this.options.load(
      this.whileAlive((content) => this.show(content())),
      this.whileAlive(() => {
        const retry = retryButton(() => this.load());
        this.show(make('div', 'emptyList', retry));
      }),
    );
  }

  private show(content: Content): void {
    this.element.ariaBusy = null;
    setContent(this.element, content);
  }
}

/** A part of a screen that loads its own data. If that fails, the player can try again. */
export const panel = (load: PanelLoad): HTMLElement => Panel.on(make('section', 'panel'), { load }).element;
