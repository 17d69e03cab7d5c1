/** The files that lie in groups at the beginning. */
interface FirstDocument {
  /** The name of the group. */
  owner: string;
  /** Who has uploaded it, as in the person's address. */
  uploader: string;
  /**
   * Counted back from the moment `Documents` loads the list. It sets the upload time and also how
   * many people have read the file.
   */
  hoursAgo: number;
  /**
   * The name people see; it may differ from `file`, as "Hafen.heic" is read from "harbour.heic".
   */
  filename: string;
  /**
   * Must exist in the "files" folder, since `Documents` reads it at once and fails without it.
   */
  file: string;
  /**
   * Empty where the row has none; `Documents` then leaves the comment undefined.
   */
  comment: string;
  /**
   * Adds a due date two days ahead and a reminder.
   */
  isImportant: boolean;
}

/** Owner, uploader, hours ago, name, file, comment. A mark "!" asks people to read it. */
const DOCUMENTS = `
  Shipping Hamburg         | agnieszka | 2   | Delivery note 20817.pdf                          | delivery-note-20817.pdf              |
  Shipping Hamburg         | kwame     | 3   | ! Working on icy yards.docx                      | working-on-icy-yards.docx            | Please read it before your next shift. It takes four minutes.
  Shipping Hamburg         | sofia     | 25  | Packing list, harbour order.xlsx                 | packing-list-harbour-order.xlsx      |
  Shipping Hamburg         | kwame     | 28  | Gate 2 this morning.jpg                          | gate-2-this-morning.jpg              |
  Shipping Hamburg         | andrei    | 51  | Lademaßüberschreitungsgenehmigung Cuxhaven.pdf   | lademassueberschreitung-cuxhaven.pdf |
  Shipping Hamburg         | anna      | 75  | Pallet 7.jpg                                     | pallet-7.jpg                         | Who has packed this? It's beautiful.
  Shipping Hamburg         | tom       | 122 | How to strap a mast to a pallet.mp4              | how-to-strap-a-mast.mp4              | Two minutes, worth it.
  Shipping Hamburg         | anna      | 126 | Hafen.heic                                       | harbour.heic                         |
  Shipping Hamburg         | tom       | 150 | Warehouse cat.gif                                | warehouse-cat.gif                    | He has found the warm printer.
  Shipping Hamburg         | omar      | 174 | The ferry is late.m4a                            | voice-message.m4a                    |
  Shipping Hamburg         | andrei    | 220 | Tours in December.xlsx                           | tours-in-december.xlsx               |
  Shipping Hamburg         | omar      | 318 | Forklift inspection 2026.pdf                     | forklift-inspection-2026.pdf         |
  New test bench           | lars      | 30  | Bergen, from the roof.jpg                        | bergen.jpg                           |
  Customer Service         | ines      | 49  | Dented box.png                                   | dented-box.png                       | Came back yesterday. The station inside is fine.
`;

/**
 * Without the trim, the line breaks at both ends of the text would become rows of their own, and
 * reading their missing name would throw.
 */
export const firstDocuments: FirstDocument[] = DOCUMENTS.trim()
  .split("\n")
  .map((line) => {
    // A cell can't contain "|", as it would be cut there. Rows without a comment still need their
    // last "|", which yields an empty string instead of undefined.
    const [owner, uploader, hours, name, file, comment] = line
      .split("|")
      .map((cell) => cell.trim());
    // The row with "! Working on icy yards.docx" gives the name "Working on icy yards.docx" and
    // `isImportant` true. The space belongs to the mark: "!x" would stay an ordinary name.
    return {
      owner: owner!,
      uploader: uploader!,
      hoursAgo: Number(hours),
      filename: name!.replace(/^! /, ""),
      file: file!,
      comment: comment!,
      isImportant: name!.startsWith("! "),
    };
  });
