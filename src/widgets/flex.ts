import { Widget } from '../platform/widget.ts';

/** Boxes that divide their free space among the children with the class "flex1". The style sheet does the work. */
export class gc_flexBox extends Widget {
  protected boxClass = 'flexBox';

  protected override create(): void {
    super.create();
    this.element.classList.add(this.boxClass);
  }
}

export class gc_flexBoxH extends gc_flexBox {
  protected override boxClass = 'flexBoxH';
}

export class gc_inlineFlexBoxH extends gc_flexBox {
  protected override boxClass = 'inlineFlexBoxH';
}
