/*
 * Holds the form templates that the demo begins with, in a short notation, and turns each of them
 * into a full template. Small helpers make texts in two languages, lists of choices and questions
 * with common defaults, so an entry names only what is special about it. Afterwards complete adds
 * the other settings, numbers the questions and turns lists of names into restrictions, with a
 * function that the caller passes in. The order of the entries matters, since add-first-forms.ts
 * takes their positions from it, and their keys are how that code finds them again.
 */
import type {
  FormChoice,
  FormFieldConfig,
  FormFieldType,
  FormRecipients,
  FormTemplate,
  FormTemplateConfig,
} from "../../app/common/forms/form";
import type { StoredRestriction } from "../../app/common/users/restriction";

/**
 * English comes first. Both are plain strings, so the compiler does not notice when they are
 * swapped.
 */
type Words = [en: string, de: string];

const words = ([en, de]: Words) => ({ en, de });
/**
 * Also builds the rows and columns of a grid. The index is the place in the list, from 0: the
 * second answer on how often people eat in the canteen becomes index 1 with its two titles. No ids
 * are set here, although answers and exports refer to choices by id, so they have to be added
 * before a form is filled in.
 */
const choices = (all: Words[]): FormChoice[] =>
  all.map((one, index) => ({ index, title: words(one) }));

/**
 * help and offers are shorthand and not fields of a question: they are turned into helpText and
 * choices. Whatever else is given goes into the question unchanged.
 */
type Extras = Partial<FormFieldConfig> & { help?: Words; offers?: Words[] };

/**
 * Without extras, a question is optional, can be read in all five states and can be written only
 * before the form is sent. The extras are spread last and so win over these defaults: writable:
 * ["L1"] replaces ["INIT"] and does not add to it. Without offers there is no choices key at all.
 * The index of 0 is only a start, as complete sets the real one.
 */
function question(type: FormFieldType, title: Words, extras: Extras = {}): FormFieldConfig {
  const { help = ["", ""], offers, ...others } = extras;
  return {
    index: 0,
    type,
    required: false,
    title: words(title),
    helpText: words(help),
    readable: ["INIT", "L1", "L2", "CONFIRM", "CANCEL"],
    writable: ["INIT"],
    ...(offers && { choices: choices(offers) }),
    ...others,
  };
}

/**
 * type and items are optional for the compiler, but complete reads both without a check, so each
 * entry has to give them. recipients is taken out because goesTo stands in for it, with names in
 * place of finished restrictions.
 */
interface FirstTemplate extends Partial<Omit<FormTemplate, "config" | "recipients">> {
  /**
   * Only what differs from the defaults in complete: the bicycle form names oncePerUser and keeps
   * the rest.
   */
  config?: Partial<FormTemplateConfig>;
  /** Names of people and ids of user groups. */
  sentBy?: string[];
  /**
   * If this is left out, complete falls back to the user group ug1; if sentBy is left out, there
   * is no restriction on who may start a form.
   */
  seenBy?: string[];
  /** Of each step, the lists with their names. */
  goesTo?: Partial<
    Record<keyof FormRecipients, { title?: Words; to: string[]; emails?: string[] }[]>
  >;
}

/**
 * One object shared by many questions. This is fine as long as it is only spread and not changed.
 */
const required = { required: true };

/** What the people of Corvane fill in. */
export const firstTemplates: (FirstTemplate & { key: string })[] = [
  {
    key: "fire drill",
    type: "campaign",
    title: words(["Fire drill and safety", "Brandschutz und Sicherheit"]),
    description: words([
      "<p>What everybody on the premises has to know. Please <strong>read it to the end</strong>.</p>",
      "<p>Was alle auf dem Gelände wissen müssen. Bitte <strong>bis zum Ende</strong> lesen.</p>",
    ]),
    sentBy: ["uwe", "ada", "saskia"],
    seenBy: ["uwe", "ada", "saskia"],
    items: [
      question("UPLOAD_DOCUMENT", ["Attachment", "Anhang"]),
      question(
        "CHECKBOXES",
        [
          "I confirm that I have read this message",
          "Ich bestätige, dass ich diese Nachricht gelesen habe",
        ],
        { ...required, writable: ["L1"], readable: ["L1", "CONFIRM"], offers: [["Yes", "Ja"]] },
      ),
    ],
  },
  {
    key: "canteen",
    type: "survey",
    title: words(["What shall we cook?", "Was sollen wir kochen?"]),
    description: words([
      "<p>Six questions, two minutes. Rosa plans the new menu with your answers.</p>",
      "<p>Sechs Fragen, zwei Minuten. Rosa plant damit den neuen Speiseplan.</p>",
    ]),
    sentBy: ["rosa", "ada"],
    seenBy: ["rosa", "ada"],
    items: [
      question("MULTIPLE_CHOICE", ["How often do you eat with us?", "Wie oft isst du bei uns?"], {
        ...required,
        offers: [
          ["Every day", "Jeden Tag"],
          ["Two or three times a week", "Zwei- oder dreimal die Woche"],
          ["Rarely", "Selten"],
          ["Never", "Nie"],
        ],
      }),
      question("CHECKBOXES", ["What is missing on the menu?", "Was fehlt auf der Karte?"], {
        hasOtherOption: true,
        offers: [
          ["More vegetables", "Mehr Gemüse"],
          ["Soups", "Suppen"],
          ["Something sweet", "Etwas Süßes"],
          ["Larger portions", "Größere Portionen"],
        ],
      }),
      question("SCALE", ["How does it taste?", "Wie schmeckt es?"], {
        ...required,
        lowerBound: 1,
        upperBound: 5,
        lowerBoundString: "1",
        upperBoundString: "5",
        leftLabel: words(["Not at all", "Gar nicht"]),
        rightLabel: words(["Like at home", "Wie zu Hause"]),
      }),
      question("GRID", ["How do you find…", "Wie findest du…"], {
        rows: choices([
          ["the prices", "die Preise"],
          ["the queue", "die Schlange"],
          ["the room", "den Raum"],
        ]),
        columns: choices([
          ["Good", "Gut"],
          ["All right", "In Ordnung"],
          ["Bad", "Schlecht"],
        ]),
      }),
      question("TIME", ["When do you have lunch?", "Wann isst du zu Mittag?"]),
      question("PARAGRAPH_TEXT", ["What else should Rosa know?", "Was soll Rosa noch wissen?"]),
    ],
  },
  {
    key: "mood",
    type: "survey",
    title: words(["How is work?", "Wie läuft die Arbeit?"]),
    description: words([
      "<p>Nobody learns who has answered what.</p>",
      "<p>Niemand erfährt, wer was geantwortet hat.</p>",
    ]),
    anonymous: { INIT: false, L1: true, L2: false },
    sentBy: ["birgit", "ada", "elif"],
    seenBy: ["birgit", "ada", "elif"],
    items: [
      question("SCALE", ["I like coming to work", "Ich komme gern zur Arbeit"], {
        ...required,
        lowerBound: 0,
        upperBound: 10,
        lowerBoundString: "0",
        upperBoundString: "10",
      }),
      question("DROP_DOWN", ["What would help most?", "Was würde am meisten helfen?"], {
        hasOtherOption: true,
        offers: [
          ["Fewer meetings", "Weniger Besprechungen"],
          ["Better tools", "Besseres Werkzeug"],
          ["More colleagues", "Mehr Kollegen"],
          ["Clearer goals", "Klarere Ziele"],
        ],
      }),
      question("TEXT", ["One word for this month", "Ein Wort für diesen Monat"]),
    ],
  },
  {
    key: "sick note",
    type: "form",
    title: words(["Sick note", "Krankmeldung"]),
    description: words([
      "<p>Before your shift begins, please. Get well soon!</p>",
      "<p>Bitte vor Schichtbeginn. Gute Besserung!</p>",
    ]),
    goesTo: { L1: [{ to: ["elif", "birgit"] }] },
    items: [
      question("DATE", ["First day", "Erster Tag"], required),
      question("DATE", ["Probably until", "Voraussichtlich bis"]),
      question("MULTIPLE_CHOICE", ["Who is ill?", "Wer ist krank?"], {
        ...required,
        offers: [
          ["I am", "Ich"],
          ["My child", "Mein Kind"],
        ],
      }),
      question("UPLOAD_IMAGE", ["Photo of the certificate", "Foto der Bescheinigung"], {
        help: ["From the third day on", "Ab dem dritten Tag"],
      }),
      question("PARAGRAPH_TEXT", ["What has to be taken over?", "Was muss übernommen werden?"]),
      question("TEXT", ["Note of the personnel office", "Vermerk der Personalabteilung"], {
        writable: ["L1"],
      }),
    ],
  },
  {
    key: "expenses",
    type: "form",
    title: words(["Expense claim", "Auslagen"]),
    description: words([
      "<p>One claim a journey. The money comes with the next salary.</p>",
      "<p>Eine Abrechnung pro Reise. Das Geld kommt mit dem nächsten Gehalt.</p>",
    ]),
    goesTo: { L1: [{ to: ["grace", "fatima"] }] },
    items: [
      question("TEXT", ["Where to, and why?", "Wohin und warum?"], required),
      question("NUMBER", ["Amount in euros", "Betrag in Euro"], required),
      question("UPLOAD_IMAGE", ["Photos of the receipts", "Fotos der Belege"], required),
      question("UPLOAD_DOCUMENT", ["Other files", "Weitere Dateien"]),
      question("TEXT", ["Booking number", "Buchungsnummer"], { ...required, writable: ["L1"] }),
    ],
  },
  {
    key: "equipment",
    type: "form",
    flowType: "LEVEL_TWO",
    title: words(["New equipment", "Neue Ausstattung"]),
    description: words([
      "<p>The first says whether you need it, the second buys it.</p>",
      "<p>Die erste Stelle prüft den Bedarf, die zweite bestellt.</p>",
    ]),
    goesTo: {
      L1: [
        { title: ["Computers and phones", "Computer und Telefone"], to: ["harpreet", "malte"] },
        { title: ["Tools and machines", "Werkzeug und Maschinen"], to: ["samir", "mateusz"] },
      ],
      L2: [{ to: ["henrik"] }],
    },
    items: [
      question("TEXT", ["What do you need?", "Was brauchst du?"], required),
      question("NUMBER", ["About how much is it?", "Was kostet es ungefähr?"]),
      question("PARAGRAPH_TEXT", ["What for?", "Wofür?"], required),
      question("MULTIPLE_CHOICE", ["Needed?", "Wird es gebraucht?"], {
        ...required,
        writable: ["L1"],
        offers: [
          ["At once", "Sofort"],
          ["This quarter", "Dieses Quartal"],
          ["Can wait", "Kann warten"],
        ],
      }),
      question("TEXT", ["Order number", "Bestellnummer"], { writable: ["L2"] }),
    ],
  },
  {
    key: "enquiry",
    type: "form",
    flowType: "LEVEL_ZERO",
    title: words(["Enquiry", "Anfrage"]),
    description: words([
      "<p>Write to us. You will have an answer within two days.</p>",
      "<p>Schreiben Sie uns. In zwei Tagen haben Sie eine Antwort.</p>",
    ]),
    config: { activeInPublicArea: true },
    goesTo: {
      CONFIRM: [
        { title: ["Sales", "Vertrieb"], to: ["joao"], emails: ["sales@corvane.example"] },
        {
          title: ["Service", "Kundendienst"],
          to: ["beatriz"],
          emails: ["service@corvane.example"],
        },
      ],
    },
    items: [
      question("TEXT", ["Your name", "Ihr Name"], required),
      question("TEXT", ["E-mail or phone", "E-Mail oder Telefon"], required),
      question("PARAGRAPH_TEXT", ["How can we help?", "Wie können wir helfen?"], required),
      question("UPLOAD_IMAGE", ["Photos", "Fotos"]),
    ],
  },
  {
    key: "visit",
    type: "form",
    flowType: "LEVEL_ZERO",
    title: words(["Book a visit", "Besuch anmelden"]),
    description: words([
      "<p>For classes and clubs, on Thursdays. Bring warm clothes: the tunnel blows.</p>",
      "<p>Für Klassen und Vereine, donnerstags. Ziehen Sie sich warm an: Der Kanal bläst.</p>",
    ]),
    config: { activeInInternalArea: false, activeInPublicArea: true },
    goesTo: { CONFIRM: [{ to: ["saskia"] }] },
    items: [
      question("NUMBER", ["How many are you?", "Wie viele sind Sie?"], required),
      question("DATE", ["On which Thursday?", "An welchem Donnerstag?"]),
      question("TEXT", ["Where do we reach you?", "Wo erreichen wir Sie?"], required),
    ],
  },
  {
    key: "bicycle",
    type: "form",
    title: words(["A bicycle from the company", "Ein Rad von der Firma"]),
    description: words([
      "<p>One for everybody who gives up a parking space.</p>",
      "<p>Eins für alle, die dafür ihren Parkplatz abgeben.</p>",
    ]),
    config: { oncePerUser: true },
    goesTo: { L1: [{ to: ["grace", "fatima"] }] },
    items: [
      question("DROP_DOWN", ["Which one?", "Welches?"], {
        ...required,
        offers: [
          ["For the city", "Für die Stadt"],
          ["For long ways", "Für lange Wege"],
          ["For two children", "Für zwei Kinder"],
        ],
      }),
      question(
        "SCALE",
        ["How tall are you? 1 is short, 5 is tall", "Wie groß bist du? 1 klein, 5 groß"],
        {
          ...required,
          lowerBound: 1,
          upperBound: 5,
          lowerBoundString: "1",
          upperBoundString: "5",
        },
      ),
      question("TEXT", ["Number of the parking space", "Nummer des Parkplatzes"]),
    ],
  },
  {
    key: "overtime",
    type: "form",
    title: words(["Saturday shift", "Samstagsschicht"]),
    description: words([
      "<p>For the works council, by Wednesday noon.</p>",
      "<p>An den Betriebsrat, bis Mittwochmittag.</p>",
    ]),
    sentBy: ["samir"],
    seenBy: ["samir"],
    goesTo: { L1: [{ to: ["ug5"] }] },
    items: [
      question("DATE", ["Which Saturday?", "Welcher Samstag?"], required),
      question("NUMBER", ["How many people?", "Wie viele Leute?"], required),
      question("PARAGRAPH_TEXT", ["Why?", "Warum?"], required),
    ],
  },
];

/** With all that the back end keeps of a template. */
export function complete(
  { key: _key, sentBy, seenBy, goesTo = {}, config, ...first }: (typeof firstTemplates)[number],
  restriction: (names: string[]) => NonNullable<StoredRestriction>,
): FormTemplate {
  // Settings further down depend on the type: who is notified at the end, who can write the
  // answers, and whether one sending makes many forms.
  const type = first.type!;
  const isForm = type === "form";
  // L1 and L2 share this very object, so a change made in place to one would show in the other.
  // CONFIRM and CANCEL get copies, in which push and badge are on for forms and off for campaigns
  // and surveys.
  const notify = { push: true, email: false, badge: true };
  // No messages for any of the four states; the object is made anew in each call, so templates do
  // not share it.
  const texts = { L1: {}, L2: {}, CONFIRM: {}, CANCEL: {} };
  // Makes pairs of a state and its lists, which Object.fromEntries joins again below: the sick
  // note gives one pair, L1 with a single list for elif and birgit. A list without a title gets an
  // empty one, and emails become part of the restriction only where they are given. The order of
  // the lists is kept, and it counts: add-first-forms.ts picks the first list for forms that wait
  // at a step and the last one for mailed forms.
  const recipients = Object.entries(goesTo).map(([state, lists]) => [
    state,
    lists.map(({ title, to, emails }) => ({
      title: title ? words(title) : {},
      restriction: { ...restriction(to), ...(emails && { emails }) },
    })),
  ]);
  // The order of the spreads decides. Defaults stand before first, so an entry can replace them,
  // as the equipment form does with LEVEL_TWO and the mood survey with anonymous. items,
  // recipients and config stand after it, because they are worked out from the entry; config again
  // puts its own defaults first. In a survey every question becomes writable at L1, while a
  // campaign keeps what its questions say, so its sender adds the attachment and the readers tick
  // the box. The cast is needed because id and version are not set here.
  return {
    flowType: "LEVEL_ONE",
    flowState: "L1",
    published: true,
    languagesDocumentEmbeddedGalleryIds: {},
    anonymous: { INIT: false, L1: false, L2: false },
    stateMessages: texts,
    notifications: {
      L1: notify,
      L2: notify,
      CONFIRM: { ...notify, push: isForm, badge: isForm },
      CANCEL: { ...notify, push: isForm, badge: isForm },
    },
    ...first,
    items: first.items!.map((item, index) => ({
      ...item,
      index,
      // Whoever gets a survey answers it, and not who sends it.
      writable: type === "survey" ? ["L1"] : item.writable,
    })),
    recipients: recipients.length > 0 ? Object.fromEntries(recipients) : null,
    startRestriction: sentBy ? restriction(sentBy) : null,
    selectRestriction: restriction(seenBy ?? ["ug1"]),
    config: {
      activeInInternalArea: true,
      activeInPublicArea: false,
      anonymous: false,
      oncePerUser: false,
      levelZeroPseudoSender: false,
      multiple: !isForm,
      ...config,
    },
  } as FormTemplate;
}
