/*
 * Two cards for paperwork, one for documents and one for analyses. Both make the whole card
 * clickable, open the matching form in a large modal, and report a change if the modal returns a
 * truthy result. Date and owner come from the shared base class.
 */
import { Component, input } from '@angular/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { EntryDetails } from '../entry-details';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { DatedCard } from './card-base';
import { EntryCardComponent } from './entry-card.component';

/**
 * An added file gets the signed tone whatever its status: the title `document_file_added` is
 * enough, and so is the status "signed". Other documents get an empty tone.
 */
@Component({
  selector: 'timeline-item-document',
  imports: [EntryCardComponent, TranslateKnownPipe],
  template: `
    @let paper = timelineDocument();
    <entry-card
      icon="assignment"
      [tone]="paper.status === 'signed' || paper.title === 'document_file_added' ? 'signed' : ''"
      [date]="eventDate()"
      [by]="eventOwner()?.name"
      opens="whole"
      (opened)="showDocument()"
    >
      <span heading>
        {{ paper.title | translateKnown }} <b>{{ paper.document_name }}</b>
      </span>
    </entry-card>
  `,
  styleUrl: './card.css',
})
export class TimelineItemDocumentComponent extends DatedCard {
  readonly timelineDocument = input.required<EntryDetails>();

  protected async showDocument(): Promise<void> {
    const documentId = this.timelineDocument().document_id;
    // A modal that closes with a falsy result leaves the history as it is; `changed()` runs only
    // after the modal's promise resolves.
    if (await this.navigation.openModal('DocumentFormComponent', { documentId }, LARGE_FORM)) this.changed();
  }
}

@Component({
  selector: 'timeline-item-analysis',
  imports: [EntryCardComponent, TranslateKnownPipe],
  template: `
    <entry-card icon="search" [date]="eventDate()" [by]="eventOwner()?.name" opens="whole" (opened)="showAnalysis()">
      <span heading>
        {{ timelineAnalysis().title | translateKnown }} <b>{{ timelineAnalysis().analysis_name }}</b>
      </span>
    </entry-card>
  `,
  styleUrl: './card.css',
})
export class TimelineItemAnalysisComponent extends DatedCard {
  readonly timelineAnalysis = input.required<EntryDetails>();

  protected async showAnalysis(): Promise<void> {
    const analysisId = this.timelineAnalysis().analysis_id;
    // Follows the same contract as the document card, so the form must close with a truthy result
    // for the change to be reported.
    if (await this.navigation.openModal('AnalysisFinancingFormComponent', { analysisId }, LARGE_FORM)) this.changed();
  }
}
