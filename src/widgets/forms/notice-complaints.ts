import { computed, effect, inject, signal, untracked } from '@angular/core';
import { NoticeService } from '#core/notices/notice.service';

/** Why a form can't be saved: a translation key, and the number of fields for texts that name it. */
export interface Complaint {
  text: string;
  count: number;
  /** How long the notice shows, in milliseconds. */
  duration?: number;
}

/**
 * Also shows the complaint of a form as a notice, once after each attempt to save, but not while the user types. Screen
 * readers read the notice, so the form's own line is no alert. The notice goes at the next attempt, or when the form has
 * no complaint left. Call the returned function when the user tries to save.
 */
export function noticeComplaints(complaint: () => Complaint, saving: () => boolean): () => void {
  const notices = inject(NoticeService);
  const attempts = signal(0);
  const complains = computed(() => !!complaint().text);
  let due = true;
  let told = '';
  effect(() => {
    attempts();
    const isWrong = complains();
    if (saving()) due = true;
    if (told && (due || !isWrong)) {
      const notice = untracked(notices.notices).find(({ text }) => text === told);
      if (notice) notices.dismiss(notice.id);
      told = '';
    }
    if (isWrong && due && !saving()) {
      due = false;
      const { text, count, duration = 3000 } = untracked(complaint);
      told = text;
      notices.error(text, { params: { count }, duration });
    }
  });
  return () => {
    due = true;
    attempts.update((count) => count + 1);
  };
}
