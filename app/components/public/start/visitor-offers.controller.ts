/*
 * Offers visitors a calendar, a map, forms, a quiz and ways to get in touch, read from shared
 * caches and the settings of the build. Entering the page refreshes three caches side by side,
 * while a watcher on their loading states raises isThere as soon as none of them is loading. The
 * getters look things up at each read, so they follow what the caches hold, and the actions hand
 * over to dialogs and services without waiting for them.
 */
import { watch } from "vue";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { Calendar } from "@/common/calendars/calendar";
import { CalendarCacheService } from "@/common/calendars/calendar-cache.service";
import { VlPhoneContactsService } from "@/common/contact/vl-phone-contacts.service";
import type { FormTemplate } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { MapCacheService } from "@/common/maps/map-cache.service";
import type { MapRecord } from "@/common/maps/map-record";
import { SendEmailService } from "@/common/support/send-email.service";
import { BASE_CONFIG, Config } from "@/config";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlOpenUrlService } from "@/ui/links/vl-open-url.service";

/** What visitors find besides the news, and what they can do. */
export class VisitorOffersController extends Controller {
  private readonly modals = inject(VlModalService);
  readonly calendars = inject(CalendarCacheService);
  readonly maps = inject(MapCacheService);
  readonly templates = inject(FormTemplatesService);

  /**
   * In a build for anything but the browser this alone satisfies isAny in hasActions, so there
   * only the switch decides.
   */
  readonly hasAddressBook = !Config.IsBuildTargetBrowser;

  /** All of it comes at once, and stays while it is loaded again: nothing moves below the reader's eyes. */
  isThere = false;

  constructor() {
    super();
    // Once true, it stays true: if loading goes true, false, true, isThere goes false, true, true.
    const show = () => (this.isThere ||= !this.isLoading);
    // Immediate, as there may be no later change to wait for when nothing is loading now. Sync, as
    // a pause between two loads within the same tick would otherwise go unseen.
    this.untilEnd(watch(() => this.isLoading, show, { immediate: true, flush: "sync" }));
  }

  override beforeEnter(): void {
    // Some leave the page open for days. What fails leaves what was there.
    const { calendars, maps, templates } = this;
    // All three have begun before any is waited for, so a slow one does not hold up the others.
    const loads = [
      calendars.refreshCalendars(),
      maps.refreshMaps(),
      templates.refreshFormTemplates(),
    ];
    // Each promise gets its own catch, so one failure neither goes unhandled nor touches the other
    // two.
    for (const load of loads) load.catch(() => undefined);
  }

  /** If the company wants that. */
  get hasActions(): boolean {
    const isAny = this.mayWrite || this.supportPhone || this.hasAddressBook;
    // Boolean is needed because isAny can be the phone number itself, when visitors may not write
    // but there is a number.
    return Boolean(BASE_CONFIG.switches.showActionsInPublicArea && isAny);
  }

  get mayWrite(): boolean {
    return inject(SendEmailService).hasRecipient;
  }

  /** At the first visit, the company is known only later. */
  get supportPhone(): string | undefined {
    return inject(TenantConfigurationService).getTenantProperties().supportPhone;
  }

  get calendar(): Calendar | undefined {
    // Only the first one is offered; an empty cache gives undefined.
    return this.calendars.getCachedCalendars()[0];
  }

  get map(): MapRecord | undefined {
    return this.maps.getCachedMaps()[0];
  }

  get quizName(): string {
    const { quiz } = BASE_CONFIG.switches;
    return inject(VlLanguageService).getLanguageContentViaContainer(quiz?.names) ?? "";
  }

  /** In the order of the company. */
  get forms(): FormTemplate[] {
    return this.templates.getCachedFormTemplateWrappers().map(({ formTemplate }) => formTemplate);
  }

  private get isLoading(): boolean {
    // The list reads all three states before some looks at the first, so the watcher depends on
    // each of them, even when the first is already loading.
    const { calendars, maps, templates } = this;
    return [
      calendars.calendarsLoadingState,
      maps.mapsLoadingState,
      templates.formTemplatesLoadingState,
    ].some((state) => state.endsWith("loading"));
  }

  sendInquiry(): void {
    void this.modals.showSendInquiry();
  }

  callUs(): void {
    inject(VlOpenUrlService).callPhoneNumber(this.supportPhone ?? "");
  }

  saveContact(): void {
    void inject(VlPhoneContactsService).saveContact();
  }

  requestInvitation(): void {
    void this.modals.showRequestCode();
  }
}
