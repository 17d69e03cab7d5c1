/*
 * Turns tables written as text into the lists of people of three demo companies. Each line is one
 * person, in cells between bars, and the place of a cell decides what it means. readPeople cuts
 * lines into cells, and readLooks cuts the second cell into words. Both run while the module
 * loads, and whoever imports a list shares the same array.
 */
import type { Looks } from "../image/pictures/portrait";

/** What a company's list of people says of one. */
export interface Person {
  firstname: string;
  /**
   * All words after the first, so a family name like "de Vries" stays whole. A name of one word
   * leaves this empty.
   */
  lastname: string;
  /** Without looks the person has no picture. */
  looks?: Looks;
  job: string;
  department: string;
  site: string;
  /**
   * A code of two letters, such as "pl" or "uk". It belongs to the person and not to the site, as
   * colleagues at one site can have different ones.
   */
  language: string;
  /** Roles, duties, the state of the account, absences and a mobile number. */
  notes: string[];
}

/**
 * The people of Corvane, who make weather instruments. Looks are the hair, the tone of the skin from
 * 0 to 7, and a beard.
 */
const CORVANE = `
  Ada Berg             | long 1        | Head of IT                 | IT               | Hamburg | en | admin
  Samir Haddad         | short 3 beard | Production Manager         | Production       | Hamburg | en | superior
  Anna Müller          | long 0        | Customer Adviser           | Customer Service | Hamburg | en | First aider, +491701234567
  Tom Okafor           | short 6       | Warehouse Specialist       | Logistics        | Hamburg | en |
  Ingrid Solheim       | long 0        | Managing Director          | Management       | Hamburg | en | superior
  Mateusz Kowalczyk    | short 1 beard | Plant Manager              | Production       | Gdańsk  | pl | superior
  Yuki Tanaka          | long 2        | Sensor Engineer            | Engineering      | Hamburg | en | paused
  Priya Raman          | long 4        | Software Developer         | Engineering      | Toronto | en |
  João Ferreira        | short 3       | Head of Sales              | Sales            | Lisbon  | pt | office hours
  Fatima Benali        | headscarf 3   | Financial Controller       | Finance          | Hamburg | fr | office hours
  Lars Lindgren        | short 0 beard | Mechanical Engineer        | Engineering      | Hamburg | en | Fire warden
  Chloé Dubois         | long 1        | Marketing Manager          | Sales            | Lisbon  | fr |
  Emeka Nwosu          | short 7       | Quality Inspector          | Production       | Hamburg | en | Works council
  Elif Yılmaz          | long 2        | Personalreferentin         | People & Culture | Hamburg | de | First aider
  Henrik Jørgensen     | short 1       | Purchasing Manager         | Finance          | Hamburg | en |
  Mai Nguyễn           | long 2        | Monteurin                  | Production       | Hamburg | de | Works council
  Giulia Conti         | long 2        | Product Designer           | Engineering      | Lisbon  | it | paused
  Piotr Nowak          | short 1       | Machine Operator           | Production       | Gdańsk  | pl |
  Zofia Wiśniewska     | long 0        | Shift Supervisor           | Production       | Gdańsk  | pl | First aider
  Łukasz Wójcik        | short 1 beard | Calibration Technician     | Production       | Gdańsk  | pl |
  Agnieszka Kamińska   | long 1        | Production Planner         | Logistics        | Gdańsk  | pl | office hours
  Marek Lewandowski    | short 0       | Maintenance Technician     | Production       | Gdańsk  | pl | Fire warden
  Inês Carvalho        | long 3        | Customer Adviser           | Customer Service | Lisbon  | pt |
  Tiago Almeida        | short 3 beard | Field Technician           | Customer Service | Lisbon  | pt |
  Beatriz Sousa        | long 4        | Team Lead Service          | Customer Service | Lisbon  | pt | office hours
  Liam O'Connor        | short 0       | Account Manager            | Sales            | Toronto | en |
  Olivia Tremblay      | long 1        | Regional Manager           | Sales            | Toronto | fr |
  Harpreet Singh       | turban 4 beard| Systems Administrator      | IT               | Toronto | en |
  Grace Mensah         | long 7        | Payroll Specialist         | Finance          | Hamburg | en | First aider
  Wei Zhang            | short 2       | Firmware Developer         | Engineering      | Hamburg | en |
  Min-jun Park         | short 2       | Data Scientist             | Engineering      | Toronto | en | paused
  Sofía Ramírez        | long 3        | Export Coordinator         | Logistics        | Lisbon  | es |
  Diego Morales        | short 4       | Field Technician           | Customer Service | Toronto | es |
  Amira Hassan         | headscarf 5   | Test Engineer              | Engineering      | Hamburg | en |
  Omar Farouk          | short 4 beard | Forklift Driver            | Logistics        | Hamburg | en | Fire warden
  Leila Ahmadi         | long 3        | Legal Counsel              | Management       | Hamburg | en | office hours
  Dmytro Kovalenko     | short 1       | Electronics Technician     | Production       | Gdańsk  | uk |
  Oksana Shevchenko    | long 0        | Accountant                 | Finance          | Gdańsk  | uk |
  Andrei Popescu       | short 2       | Auslieferungsfahrer        | Logistics        | Hamburg | de |
  Elena Ionescu        | long 2        | Monteurin                  | Production       | Hamburg | de | unlisted
  Nikos Papadakis      | short 2 beard | Meteorologist              | Engineering      | Lisbon  | en |
  Jonas Weber          | short 0       | Auszubildender             | Production       | Hamburg | de |
  Sabine Hoffmann      | long 1        | Assistentin der Leitung    | Management       | Hamburg | de | office hours
  Uwe Petersen         | short 1       | Haustechniker              | Production       | Hamburg | de | Fire warden
  Birgit Schröder      | long 0        | Leiterin Personal & Kultur | People & Culture | Hamburg | de | Works council
  Malte Krüger         | short 0 beard | IT-Betreuer                | IT               | Hamburg | de |
  Lena Fischer         | long 1        | Auszubildende              | Customer Service | Hamburg | de |
  Jan de Vries         | short 0       | Optical Engineer           | Engineering      | Hamburg | en |
  Saskia van Dijk      | long 0        | Communications Manager     | People & Culture | Hamburg | en |
  Aino Korhonen        | long 0        | Climate Researcher         | Engineering      | Hamburg | en | paused
  Mikko Virtanen       | short 0       | Key Account Manager        | Sales            | Hamburg | en |
  Rosa Castillo        | long 4        | Canteen Manager            | People & Culture | Hamburg | es |
  Kwame Boateng        | short 7 beard | Warehouse Supervisor       | Logistics        | Hamburg | en | First aider
  Thandiwe Dlamini     | long 6        | Project Manager            | Engineering      | Toronto | en |
  Arjun Mehta          | short 4       | Business Analyst           | IT               | Toronto | en |
  Siobhán Murphy       | long 0        | Recruiter                  | People & Culture | Toronto | en | deactivated
  Viktor Horváth       | short 1       | Machine Operator           | Production       | Gdańsk  | en |
  Zoë Janssens         | long 5        | Graphic Designer           | Sales            | Lisbon  | en |
  Tomáš Novák          | none          | Assembly Technician        | Production       | Gdańsk  | cs | invited
  Francesca Moretti    | none          | Working Student            | Engineering      | Hamburg | it | created
`;

/**
 * A small company with one administrator and two sites. One of its people has the same name as
 * somebody in the list above, with another job and site, so a name alone does not tell who is
 * meant across companies.
 */
const LINDQVIST = `
  Maja Lindqvist       | long 0        | Owner                      | Management       | Lund    | en | admin
  Anna Müller          | long 0        | Shop Assistant             | Shop             | Lund    | en |
  Oskar Lindqvist      | short 0 beard | Master Baker               | Bakery           | Lund    | en | superior
  Hassan Warsame       | short 6       | Baker                      | Bakery           | Lund    | en |
  Wilma Ekström        | long 1        | Pastry Chef                | Bakery           | Lund    | en | First aider
  Petra Nyström        | long 1        | Shop Manager               | Shop             | Malmö   | en |
`;

/**
 * The shortest list, three people at one site. Two of them have the note "company account", once
 * behind another note in the same cell, and the third has no notes.
 */
const NORTHGATE = `
  Nora Whitfield       | long 1        | Harbour Master             | Management       | Hull    | en | admin, company account
  Callum Reid          | short 0 beard | Crane Operator             | Production       | Hull    | en | company account
  Gita Sharma          | long 4        | Visiting Auditor           | Finance          | Hull    | en |
`;

/**
 * These calls have to stand below the texts, because a const can't be read before its line has
 * run. The two functions further down can be called already, since function declarations are
 * hoisted.
 */
export const corvanePeople = readPeople(CORVANE);
export const lindqvistPeople = readPeople(LINDQVIST);
export const northgatePeople = readPeople(NORTHGATE);

function readPeople(list: string): Person[] {
  // Without the trim, the line breaks next to the opening and closing quotes would give blank
  // lines. A blank line has no second cell, and readLooks would throw on it while the module
  // loads.
  const lines = list.trim().split("\n");
  return lines.map((line) => {
    // Trimming the cells lets the columns be padded with spaces for reading. The cast promises
    // seven cells, so a line needs six bars; a further bar inside a cell would push all cells
    // after it one place on. A line that ends with its sixth bar gives an empty text for the
    // notes.
    const [name, looks, job, department, site, language, notes] = line
      .split("|")
      .map((cell) => cell.trim()) as [string, string, string, string, string, string, string];
    // split gives at least one piece, so the default serves the types rather than the data. Words
    // are parted by single spaces; a second space after the first name would end up at the front
    // of the family name.
    const [firstname = "", ...lastname] = name.split(" ");
    // The word "none" leaves looks undefined. An empty notes cell needs its own case, since
    // splitting it would give a list with one empty note. Notes are parted by a comma and a space:
    // "admin, company account" gives two, but without the space it would stay one.
    return {
      firstname,
      lastname: lastname.join(" "),
      looks: looks === "none" ? undefined : readLooks(looks),
      job,
      department,
      site,
      language,
      notes: notes ? notes.split(", ") : [],
    };
  });
}

/**
 * Takes hair, tone and beard in that order: "short 3 beard" gives short, 3 and true, while "long
 * 1" gives long, 1 and false.
 */
function readLooks(text: string): Looks {
  // Exactly one space belongs between the words. With two after "short", the tone would be an
  // empty text, which Number turns into 0, and the "3" behind it would count as a beard.
  const [hair, skin, beard] = text.split(" ");
  // Whatever stands third counts as a beard. The hair is taken over by a cast, so the compiler
  // does not notice a misspelt word, and a tone that is no number becomes NaN.
  return { hair: hair as Looks["hair"], skin: Number(skin), beard: beard !== undefined };
}
