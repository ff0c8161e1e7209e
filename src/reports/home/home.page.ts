import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CurrentUserService } from '#core/user/current-user.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';

/** The first page after the sign-in. */
@Component({
  selector: 'home-page',
  imports: [PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="'dashboard' | translate" />
    <div class="body">
      <h2>{{ greeting | translate }} {{ firstname() }}</h2>
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .body {
      flex: 1;
      overflow: auto;
      padding: 24px;
    }
    h2 {
      margin: 0;
      font-size: 22px;
      line-height: 30px;
    }
  `,
})
export class HomePage {
  readonly #users = inject(CurrentUserService);
  protected readonly greeting = ['good_night', 'good_morning', 'good_afternoon', 'good_evening'][Math.floor(new Date().getHours() / 6)]!;
  protected readonly firstname = computed(() => this.#users.user()?.profile.fullname.split(' ')[0] ?? '');
}
