/*
 * Draws a simplified site with the button's label in bold where the button will appear. Two
 * choices select the drawing: the parent passes the button's place, and the user switches between
 * desktop and phone. A button in the header uses one drawing that only drops the customer area on
 * phones, while a button at the search has a separate drawing for each device. The drawing is made
 * of plain elements, so nothing in it can be clicked except the switch.
 */
import { Component, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RadioGroupComponent, type RadioOption } from '#widgets/fields/radio-group.component';
import { SitePreviewDevice } from '../site-enums';

/** Shows where the agency's own button will be on the site. Its texts are always Portuguese, like the site. */
@Component({
  selector: 'custom-button-preview',
  imports: [RadioGroupComponent, TranslatePipe],
  template: `
    <radio-group segments [label]="'preview' | translate" [options]="devices" [(value)]="segmentState" />
    @let onPhone = segmentState() === segmentStates.Mobile;
    <div class="site" lang="pt-BR" [class.phone]="onPhone">
      @if (button_type() !== 'property_filter') {
        <header>
          <span class="logo"><i class="icon" aria-hidden="true">image</i></span>
          <b>{{ label() }}</b>
          @if (!onPhone) {
            <span class="box">Área do cliente</span>
          }
          <i class="icon" aria-hidden="true">menu</i>
        </header>
      } @else if (onPhone) {
        <div class="search">
          <span class="box hint">Cidade, bairro, condomínio ou código</span>
          <span class="box primary">Buscar</span>
          <b class="secondary">{{ label() }}</b>
        </div>
      } @else {
        <div class="search">
          <div class="buttons">
            <span class="box">Comprar</span><span class="box">Alugar</span><b>{{ label() }}</b>
          </div>
          <div class="box bar">
            Tipo <i class="icon" aria-hidden="true">expand_more</i>
            <span class="hint">Procure por uma cidade, bairro, condomínio ou código</span>
            <i class="icon" aria-hidden="true">search</i>
          </div>
        </div>
      }
    </div>
  `,
  styleUrl: './custom-button-preview.component.css',
})
export class CustomButtonPreviewComponent {
  /**
   * Only 'property_filter' selects the search drawings. Every other value shows the header.
   */
  readonly button_type = input.required<string>();
  readonly label = input.required<string>();

  /**
   * Templates reach only members of the class, so the enum needs a field to be compared there.
   */
  protected readonly segmentStates = SitePreviewDevice;
  /**
   * Starts on desktop. Null is also drawn as desktop, because the template tests only for Mobile.
   */
  protected readonly segmentState = signal<SitePreviewDevice | null>(SitePreviewDevice.Desktop);
  protected readonly devices: RadioOption<SitePreviewDevice>[] = [
    { value: SitePreviewDevice.Desktop, name: 'site_on_desktop' },
    { value: SitePreviewDevice.Mobile, name: 'site_on_phone' },
  ];
}
