/*
 * Fills the store of forms with templates, with single forms, and with campaigns and surveys that
 * went to many people. The templates are stored first and kept in a Map by key; whatever is sent
 * later is copied from there, so pictures must be in the descriptions before the sending starts. A
 * single form is pushed straight into forms.all with a history worked out from its steps. A mass
 * sending goes through forms.sendings, and the forms of its recipients are then looked up in
 * forms.all and answered there. Moments are counted back from now.
 */
import { readFileSync } from "node:fs";
import { join } from "node:path";
import type {
  FlowState,
  FormFieldConfig,
  FormHistoryEntry,
  FormInstance,
  FormTemplate,
} from "../../app/common/forms/form";
import { documentsOf } from "../document/documents";
import { Random } from "../random";
import { restrictionTo } from "../user/restrictions";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { complete, firstTemplates } from "./first-templates";
import type { Forms } from "./forms";
import type { KeptSending } from "./kept";
import { peopleIn } from "./recipients";

const FILES = join(import.meta.dirname, "../document/files");
const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const ago = (time: number) => new Date(Date.now() - time).toISOString();

/** What was sent and answered with the forms of Corvane before the demo begins. */
export function addFirstForms(forms: Forms, world: World): void {
  const people = world.usersOf("corvane");
  const restriction = (names: string[]) => restrictionTo(world, names);
  // The position follows the order of firstTemplates, beginning with 1. The Map holds what the
  // store returns, because complete gives no id and the code below needs one.
  const templates = new Map(
    firstTemplates.map((first, index) => {
      const template = { ...complete(first, restriction), position: index + 1 };
      return [first.key, forms.templates.add(template, world.named("ada")).template];
    }),
  );

  /** A file that belongs to a template or to an answer. */
  const attach = (uploader: string, place: string, file: string, filename = file) => {
    const data = readFileSync(join(FILES, file));
    const details = { filename, data, details: {} };
    return documentsOf(world).add(world.named(uploader), place, "form", details).record.galleryId;
  };

  /** By the place of the question, the files that answer it. */
  type Files = Record<number, string[]>;
  // Puts the gallery ids of the uploaded files into the answers, by the index of the question. The
  // form must have its items and its id by now, because the place of each document names both.
  // Without a sender there must be no files, or "" would be looked up as a name.
  const addFiles = ({ id, templateId, items }: FormInstance, files: Files, sender = "") => {
    for (const [index, names] of Object.entries(files)) {
      const item = items[Number(index)]!;
      const place = `template/${templateId}/form/${id}/item/${item.id}`;
      item.values = names.map((file) => attach(sender, place, file));
    }
  };

  /** Pictures in descriptions stand there as texts that name them. */
  const illustrate = (key: string, file: string) => {
    const template = templates.get(key)!;
    const galleryId = attach("ada", `template/${template.id}`, file);
    const picture = `<p>{###-galleryId-${galleryId} templateId-${template.id}  -###}</p>`;
    const { en, de } = template.description;
    template.description = { en: en + picture, de: de + picture };
    template.languagesDocumentEmbeddedGalleryIds = { en: [galleryId], de: [galleryId] };
  };
  illustrate("enquiry", "harbour.jpg");
  illustrate("fire drill", "gate-2-this-morning.jpg");

  /** Somebody has sent a form, which has got so far by now. */
  function send(
    key: string,
    sender: string | undefined,
    daysAgo: number,
    way: [to: FlowState, by: string][],
    answers: Record<number, Partial<FormFieldConfig>> = {},
    files: Files = {},
  ): FormInstance {
    const template = templates.get(key)!;
    const random = new Random(`${key} ${sender} ${daysAgo}`);
    let from: FlowState = "INIT";
    let time = daysAgo * DAY;
    // A larger time is an earlier moment, so the form is begun an hour before its first step. With
    // daysAgo 6 it is begun 145 hours ago, reaches L1 144 hours ago and CONFIRM 137 hours ago.
    const histories: FormHistoryEntry[] = [{ to: "INIT", createdAt: ago(time + HOUR) }];
    for (const [to, by] of way) {
      // An empty name is kept as it is and not looked up, which the enquiry without a sender
      // relies on.
      histories.push({ from, to, userId: by && world.named(by).id, createdAt: ago(time) });
      from = to;
      // The next step comes seven hours later, but at least 20 minutes before now, so that a young
      // form has no step in the future.
      time = Math.max(time - 7 * HOUR, HOUR / 3);
    }
    const form = formFrom(template, forms.newId("f"), from, histories);
    // Later spreads win: drawn answers fill the questions that were due so far, and answers given
    // by hand go over them. In the claim for Porto 312.4 replaces the drawn amount, while the
    // booking number stays drawn, since the claim has passed L1.
    form.items = template.items.map((item, index) => ({
      ...item,
      ...(isDueBefore(item, from) && answerTo(item, random, Date.now() - daysAgo * DAY)),
      ...answers[index],
    }));
    addFiles(form, files, sender);
    // What has left by mail can be read in the app, too.
    const isMail = template.flowType === "LEVEL_ZERO";
    const lists = isMail || from === "L1" || from === "L2" ? template.recipients : undefined;
    // A mailed form takes the last list of its state, the others take the first. So the enquiry
    // goes to the Service list with beatriz, and the request for a second screen to harpreet and
    // malte. Forms that are drafts or finished have no list here, unless they went by mail.
    const readers = lists?.[from as "L1"]?.at(isMail ? -1 : 0);
    forms.all.push({
      tenantKey: "corvane",
      senderId: sender && world.named(sender).id,
      assigneeIds: new Set(peopleIn(world, readers?.restriction, "corvane")),
      form,
    });
    return form;
  }

  send("sick note", "tom", 0.2, [["L1", "tom"]]);
  send("sick note", "lena", 6, [
    ["L1", "lena"],
    ["CONFIRM", "elif"],
  ]);
  send("sick note", "anna", 40, [
    ["L1", "anna"],
    ["CONFIRM", "birgit"],
  ]);
  send(
    "expenses",
    "anna",
    3,
    [
      ["L1", "anna"],
      ["CANCEL", "grace"],
    ],
    {
      0: { value: "Porto, two days at a customer" },
      1: { value: 312.4 },
    },
    { 2: ["harbour.jpg"] },
  );
  send(
    "expenses",
    "tiago",
    1,
    [["L1", "tiago"]],
    { 0: { value: "Braga, wind station 14" } },
    { 2: ["pallet-7.jpg", "dented-box.png"], 3: ["delivery-note-20817.pdf"] },
  );
  send(
    "expenses",
    "mikko",
    12,
    [
      ["L1", "mikko"],
      ["CONFIRM", "grace"],
    ],
    { 0: { value: "Bergen, the new mast" } },
    { 2: ["bergen.jpg"], 3: ["tours-in-december.xlsx"] },
  );
  // Begun, and not sent.
  send("expenses", "tom", 0.1, [], { 0: { value: "Cuxhaven, a gasket" }, 1: { value: 18.9 } });
  send("sick note", "mikko", 0.5, []);
  // This template is limited to one form per user, so a sender may appear here only once.
  send("bicycle", "anna", 30, [
    ["L1", "anna"],
    ["CONFIRM", "grace"],
  ]);
  send("bicycle", "yuki", 2, [["L1", "yuki"]]);
  // The notes are 8 to 53 days old, in steps of 5. The one at index 4, from samir, is cancelled by
  // birgit; of the others, odd places are confirmed by elif and even ones by birgit.
  ["tiago", "yuki", "grace", "henrik", "samir", "rosa", "uwe", "saskia", "malte", "fatima"].forEach(
    (sender, index) =>
      send("sick note", sender, 8 + 5 * index, [
        ["L1", sender],
        [index === 4 ? "CANCEL" : "CONFIRM", index % 2 ? "elif" : "birgit"],
      ]),
  );
  send(
    "equipment",
    "anna",
    9,
    [
      ["L1", "anna"],
      ["L2", "harpreet"],
      ["CONFIRM", "henrik"],
    ],
    {
      0: { value: "A headset that does not hurt" },
    },
  );
  send(
    "equipment",
    "tom",
    2,
    [
      ["L1", "tom"],
      ["L2", "samir"],
    ],
    { 0: { value: "A new hand truck" } },
  );
  send("equipment", "yuki", 1, [["L1", "yuki"]], { 0: { value: "Second screen" } });
  send("overtime", "samir", 8, [
    ["L1", "samir"],
    ["CONFIRM", "emeka"],
  ]);
  // The id is replaced after the form has been stored, which works because forms.all holds the
  // same object that send returns. This form has no files, whose places would still name the
  // former id.
  send("enquiry", undefined, 2, [["CONFIRM", ""]], {
    0: { value: "Hannah Voss" },
    1: { value: "h.voss@harbour.example" },
    2: { value: "Our wind vane on pier 4 squeaks. Can somebody look at it before the storms?" },
  }).id = "f1";

  const everybody = people.filter(({ enabled, state }) => enabled && state === "CONFIRMED");
  const sendToMany = (
    key: string,
    sender: string,
    daysAgo: number,
    to: DemoUser[],
    changes = {},
    files: Files = {},
  ) => {
    // Only this copy takes the changes, and a changed field replaces the old one as a whole. The
    // template in the Map keeps its own title and description.
    const template = { ...templates.get(key)!, ...changes };
    const createdAt = ago(daysAgo * DAY);
    const form = formFrom(template, forms.newId("f"), "INIT", [{ to: "INIT", createdAt }]);
    addFiles(form, files, sender);
    const kept = {
      tenantKey: "corvane",
      senderId: world.named(sender).id,
      assigneeIds: new Set<string>(),
      form,
    };
    const ids = to.map(({ id }) => id);
    const sending = forms.sendings.send(kept, ids, world.named(sender), false, createdAt);
    answerAll(forms, sending, daysAgo);
    return sending;
  };
  sendToMany("canteen", "rosa", 5, everybody.slice(0, 52), {
    reminder: {
      responseDateTimeLimit: new Date(Date.now() + DAY).toISOString(),
      responseReminders: [
        {
          hours: 48,
          message: {
            en: "On Friday I plan the new menu. What do you like?",
            de: "Am Freitag plane ich den Speiseplan. Was magst du?",
          },
        },
        { hours: 4 },
      ],
    },
  });
  // Closed only after sendToMany has filled in the answers.
  sendToMany("mood", "birgit", 20, everybody).sending.closed = true;
  const changes = {
    title: { en: "New assembly point", de: "Neuer Sammelplatz" },
    description: {
      en: "<p>From Monday on we meet at the <strong>east gate</strong>, and no longer at the crane.</p>",
      de: "<p>Ab Montag treffen wir uns am <strong>Osttor</strong> und nicht mehr am Kran.</p>",
    },
    reminder: {
      responseDateTimeLimit: new Date(Date.now() + 3 * DAY).toISOString(),
      responseReminders: [{ hours: 24 }],
    },
  };
  sendToMany("fire drill", "uwe", 2, everybody, changes, { 0: ["working-on-icy-yards.docx"] });
}

/** Most have answered, some have only looked, and Anna, Tom, Birgit and Ada have it still before them. */
function answerAll(forms: Forms, { sending, states }: KeptSending, daysAgo: number): void {
  const random = new Random(sending.title.en!);
  const ofSending = forms.all.filter(({ form }) => form.multipleRefId?.id === sending.refId.id);
  for (const kept of ofSending) {
    const [userId = ""] = kept.assigneeIds;
    const found = states.get(userId)!;
    const readAt = ago(daysAgo * DAY * random.next());
    const isWaiting = ["u1", "u3", "u4", "u45"].includes(userId);
    // Of those who are not on the fixed list, about one in ten has not looked yet, and 12 in 100
    // of the readers stop at reading, so roughly 79 in 100 answer.
    if (isWaiting || random.chance(0.1)) continue;
    found.state = "read";
    found.times.READ = readAt;
    if (random.chance(0.12)) continue;
    const { form } = kept;
    const isHidden = form.anonymous.L1;
    found.state = "confirm";
    Object.assign(found.times, { INWORK: readAt, CONFIRM: readAt });
    form.flowState = "CONFIRM";
    // A new array is set and the old one is not extended, so a history that other forms of the
    // sending might share stays as it was. In an anonymous survey the entry names nobody.
    form.histories = [
      ...form.histories,
      { from: "L1", to: "CONFIRM", createdAt: readAt, userId: isHidden ? undefined : userId },
    ];
    // The attachment of a campaign survives this step, because answerTo returns nothing for
    // uploads.
    form.items = form.items.map((item) => ({ ...item, ...answerTo(item, random) }));
  }
}

function formFrom(
  { id, version, ...content }: FormTemplate,
  formId: string,
  flowState: FlowState,
  histories: FormHistoryEntry[],
): FormInstance {
  // The deep copy keeps changes to a form away from the template it was made from.
  const copy = structuredClone(content);
  const form = {
    ...copy,
    id: formId,
    templateId: id,
    templateVersion: version,
    flowState,
    histories,
  };
  return { ...form, createdByMe: false, assignedToMe: false };
}

/** Whether somebody has had this question before the form got there. */
function isDueBefore({ writable }: FormFieldConfig, state: FlowState): boolean {
  const order: FlowState[] = ["INIT", "L1", "L2", "CONFIRM", "CANCEL"];
  // A question counts once the form has moved past a state in which it can be filled in: one that
  // is writable at L1 is still open while the form waits at L1, and due from L2 or CONFIRM on. At
  // INIT nothing is due, so a draft holds just what was given by hand.
  return writable.some((one) => order.indexOf(one) < order.indexOf(state));
}

/** What people write, by the question. */
const WORDS: Record<string, string[]> = {
  "What else should Rosa know?": [
    "The soup on Thursdays is great.",
    "Please open ten minutes earlier.",
    "Fish, and not only on Fridays!",
    "Danke für die großen Fenster.",
    "All fine.",
  ],
  "One word for this month": ["Busy", "Good", "Cold", "Sunny", "Laut"],
  "What has to be taken over?": [
    "Nothing that can't wait.",
    "The tours on Thursday. Omar knows them.",
    "Somebody has to call the harbour back at three.",
    "Die Inventur in Halle B, ab Regal 12.",
  ],
  "Note of the personnel office": ["Get well soon!", "Certificate is here.", "Noted."],
  "Where to, and why?": ["Bremen, a fair", "Husum, two sensors", "Lisbon, meeting of all offices"],
  "What for?": [
    "The old one has given up.",
    "For the new colleague in January.",
    "Saves an hour a day.",
  ],
  "Why?": ["The harbour order has to leave on Monday."],
};

function answerTo(
  item: FormFieldConfig,
  random: Random,
  sentAt = Date.now(),
): Partial<FormFieldConfig> {
  const { type, choices = [], rows = [], columns = [], lowerBound = 1, upperBound = 5 } = item;
  if (!item.required && random.chance(0.25)) return {};
  switch (type) {
    case "TEXT":
    case "PARAGRAPH_TEXT":
      // WORDS goes by the English title, so a title that is changed in first-templates.ts drops to
      // the fallback, a number from 1000 to 9999.
      return { value: random.pick(WORDS[item.title.en!] ?? [String(random.between(1000, 9999))]) };
    case "NUMBER":
      return { value: random.between(2, 900) };
    case "MULTIPLE_CHOICE":
    case "DROP_DOWN":
      if (item.hasOtherOption && random.chance(0.1)) return { value: null, otherValue: "A nap" };
      // The choices need their ids by now. The lists in first-templates.ts have none, so the
      // stored template has to bring them.
      return { value: random.pick(choices).id };
    case "CHECKBOXES": {
      // There is one slot for each choice, with null where it is not ticked. A single choice is
      // ticked without a draw, as in the confirmation of the fire drill; of four choices, about 13
      // forms in 100 tick none and get another answer instead.
      const values = choices.map(({ id }) =>
        choices.length === 1 || random.chance(0.4) ? id! : null,
      );
      return values.some(Boolean) ? { values } : { values, otherValue: "Pancakes" };
    }
    case "SCALE":
      // The higher of two draws leans the result upwards: from 1 to 5, a 1 comes out only if both
      // draws are 1.
      return {
        value: Math.max(
          random.between(lowerBound, upperBound),
          random.between(lowerBound, upperBound),
        ),
      };
    case "GRID":
      return { values: rows.map(({ id }) => ({ rowId: id!, columnId: random.pick(columns).id! })) };
    case "DATE": {
      // The first day is known, and those that follow are guessed.
      const days = item.required ? random.between(0, 1) : random.between(2, 9);
      const day = new Date(sentAt + days * DAY);
      return { year: day.getFullYear(), month: day.getMonth(), day: day.getDate() };
    }
    case "TIME":
      return { hour: random.between(11, 13), minute: random.pick([0, 15, 30, 45]) };
    default:
      return {};
  }
}
