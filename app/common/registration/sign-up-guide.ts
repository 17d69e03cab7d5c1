/*
 * Builds the pdfmake content of one printed page that tells an invited person how to register. The
 * exported builder first loads the tenant's settings and the texts in the reader's language, then
 * hands the loaded text function to helpers that each return a fragment of the page. Those
 * fragments are spread into one stack, so their order in the code is their order on paper: the
 * steps, a line to cut along, then the account details and the help row. Addresses and the
 * company's name come from shared helpers, so the steps and the details below the cut agree.
 */
import type { Column, Content } from "pdfmake/interfaces";
import type { t as Texts } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { User } from "@/common/users/user";
import { generateUserDisplayName, type UserWrapper } from "@/common/users/user-wrapper";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";

/** Somebody who has not registered yet, and the code for it. */
export interface CodeOfInvitee {
  /**
   * Gives the reader's language and name as well as the flags that decide which sign-in is
   * printed.
   */
  userWrapper: UserWrapper;
  /**
   * Printed in step three and again below the cut, and carried by the link in the QR code.
   */
  code: string;
}

/** Whether an invitation can be sent to the person. */
export const isReachable = ({ smallProfile }: UserWrapper) =>
  smallProfile.userEmailAddressIsKnown || smallProfile.userPhoneNumberIsKnown;

/**
 * One column of a details row; the label is put in capitals when it is drawn, the value stays as
 * it is.
 */
interface Fact {
  label: string;
  value: string;
}

/**
 * Shared by the three step names, so that the texts beside them begin at the same edge.
 */
const STEP_WIDTH = "15%";

/**
 * The page that somebody gets on paper: how to come into the app, and below a cut the own account
 * details. It speaks the language of its reader.
 */
export async function signUpGuide({ userWrapper, code }: CodeOfInvitee): Promise<Content> {
  // The language is the invited person's, not that of whoever prints the page. The texts must be
  // there before a helper runs, since the helpers call the text function without waiting. A formal
  // tenant greets by the full name, others by the first name.
  const { user } = userWrapper;
  const tenant = inject(TenantConfigurationService).getTenantProperties();
  const isFormal = tenant.addressUserFormally;
  const t = await inject(VlLanguageService).textsFor(user.language, isFormal);
  const greeted = generateUserDisplayName(user, isFormal ? "full" : "first-only");
  // The key ends in the configured tenant type, so a new type needs a text of its own under that
  // ending.
  const tenantType = t(`common.label.tenant_type_your_${BASE_CONFIG.settings.tenantType}`);

  // The header's top margin of -55 pulls it up beside the logo, which may be 75 high. The first
  // cut starts 100 left of the content, so that it runs on into the page margin.
  const content: Content[] = [
    { image: "logo", fit: [75, 75], alignment: "right" },
    { text: t("signupinstructions.header"), style: "header", margin: [0, -55, 0, 50] },
    { text: `${t("signupinstructions.salutation")} ${greeted},`, style: "field", bold: true },
    { text: t("signupinstructions.content_paragraph_one", { tenantType }), style: "field" },
    { text: t("signupinstructions.content_paragraph_two"), style: "field" },
    { text: t("signupinstructions.first_steps_header"), style: "subHeader" },
    ...steps(t, code, tenant.primaryColor),
    cut(800, -100),
    ...accountDetails(t, userWrapper, code),
    { text: t("signupinstructions.cut_details"), fontSize: 9, margin: [0, 3, 0, 10] },
    cut(340, 0, "#F2F2FE"),
    help(t, tenant.supportEmail),
  ];
  // Nobody's page goes on over the next one's.
  return { stack: content, unbreakable: true };
}

function steps(t: typeof Texts, code: string, color?: string): Content[] {
  // Decides whether step three names the company: with a tenant key it has four lines, without one
  // three.
  const { tenantKeyRequired } = BASE_CONFIG.features;
  const tenant = inject(TenantConfigurationService).getTenantProperties();
  // Step three quotes this label, so it has to follow the same setting as the way of registering.
  const buttonText = tenant.registrationWithEmailAllowed
    ? t("common.button.create_account")
    : t("common.button.signup_using_code");
  const link = `${webAddress()}/#/download`;
  const name = (number: number): Column => ({
    text: `${t("common.text.step")} ${number}:`,
    width: STEP_WIDTH,
    style: "field",
  });
  // Taken from the same fact as below the cut; it is used only where a tenant key is required.
  const companyId = `${t("signupinstructions.step_three.part2")} ${appOfCompany(t).value}`;
  // Translators mark a line break in step one with "--". The lines of step three are partly
  // strings and partly objects, so the mapping first turns each string into an object and then
  // gives all of them the same style.
  return [
    {
      columns: [
        name(1),
        {
          stack: [
            { text: t("signupinstructions.step_one").replaceAll("--", "\n"), style: "field" },
            { text: link, link, color },
          ],
        },
      ],
    },
    {
      columns: [name(2), { text: t("signupinstructions.step_two"), style: "field" }],
      margin: [0, 35, 0, 35],
    },
    {
      columns: [
        name(3),
        {
          stack: [
            t("signupinstructions.step_three.part1"),
            { text: t("common.text.or"), italics: true },
            ...(tenantKeyRequired ? [companyId] : []),
            `${t("signupinstructions.step_three.part3", { buttonText })} ${code}`,
          ].map((line) => ({
            ...(typeof line === "string" ? { text: line } : line),
            style: "field",
          })),
        },
        {
          qr: registrationLink(code),
          foreground: color,
          background: "white",
          fit: 90,
          width: "20%",
          alignment: "right",
        },
      ],
      margin: [0, 0, 0, 35],
    },
  ];
}

/**
 * Without a reference there is one row less, and the title's top margin grows from 20 to 40 to
 * fill some of the space.
 */
function accountDetails(t: typeof Texts, userWrapper: UserWrapper, code: string): Content[] {
  const reference = referenceOf(userWrapper.user);
  const title = t("signupinstructions.your_account_details").toUpperCase();
  return [
    { text: title, style: "field", bold: true, margin: [0, reference ? 20 : 40, 0, 15] },
    ...facts(loginOf(t, userWrapper), appOfCompany(t)),
    ...(reference ? facts(reference) : []),
    ...facts(
      { label: t("signupinstructions.code"), value: code },
      { label: t("signupinstructions.web_url"), value: webAddress() },
    ),
  ];
}

/** Facts beside one another. */
function facts(...shown: Fact[]): Content[] {
  // Both rows need the same gap and number of columns, or the values would not stand under their
  // labels.
  const columnGap = 12;
  return [
    {
      columns: shown.map(({ label }) => label.toUpperCase()),
      columnGap,
      style: "accountDetailsField",
    },
    {
      // An address can be longer than its column; names break at their blanks.
      columns: shown.map(({ value }) => ({
        text: value,
        wordBreak: value.includes(" ") ? "normal" : "break-all",
      })),
      columnGap,
      style: "field",
      margin: [0, 3, 0, 12],
    },
  ];
}

/**
 * The text takes the width that the two store pictures leave. The second column is 110 wide
 * because its picture of 90 has a left margin of 20. Without a support address the question stands
 * alone.
 */
function help(t: typeof Texts, supportEmail = ""): Content {
  return {
    columns: [
      {
        text: [`${t("signupinstructions.need_help")} `, { text: supportEmail, bold: true }],
        style: "field",
        width: "*",
      },
      { image: "appStore", fit: [90, 90], width: 90 },
      { image: "playStore", fit: [90, 90], width: 110, margin: [20, 0, 0, 0] },
    ],
    margin: [0, 20, 0, 0],
  };
}

/** A line to cut along. */
export function cut(to: number, from = 0, lineColor = "#6D7173"): Content {
  // A negative start lies left of the content: cut(800, -100) draws 900 in all.
  const line = { type: "line", x1: from, y1: 0, x2: to, y2: 0 } as const;
  return { canvas: [{ ...line, lineWidth: 1, lineColor, dash: { length: 3 } }] };
}

/** What the person will sign in with; without it, who is meant. */
function loginOf(t: typeof Texts, { user, smallProfile }: UserWrapper): Fact {
  // The email address wins where both are known. The flag and the value come from different
  // objects, so an empty value under a set flag prints "error".
  if (smallProfile.userEmailAddressIsKnown) {
    return { label: t("signupinstructions.email_address"), value: user.email || "error" };
  }
  if (smallProfile.userPhoneNumberIsKnown) {
    return {
      label: t("signupinstructions.mobile_phone_number"),
      value: user.mobilePhoneNumber || "error",
    };
  }
  // Reached by exactly those whom isReachable turns down.
  return { label: t("common.label.name"), value: smallProfile.userDisplayName };
}

/** How the person finds the own company: by its name in the app, or by the name of an app of its own. */
function appOfCompany(t: typeof Texts): Fact {
  // A missing tenant name gives an empty value, while its label is still printed.
  const { features, settings } = BASE_CONFIG;
  return features.tenantKeyRequired
    ? { label: t("common.label.tenant_key"), value: settings.serverTenantName ?? "" }
    : { label: t("signupinstructions.app_name"), value: settings.appName };
}

/** What the company knows the person by, such as a personnel number. */
function referenceOf(user: User): Fact | undefined {
  const fields = inject(AppSystemService).getUserProfileCustomFields(false, user.language);
  // The first text field that is mandatory, unique and has a refId is taken; later ones are not
  // looked at.
  const field = fields.find(
    ({ refId, mandatory, unique, type }) => refId && mandatory && unique && type === "text",
  );
  // The user holds such values under numbered names: an id of 3 reads custom3. An empty value
  // counts as none, and the row is left out.
  const value = field && user[`custom${field.customFieldId}`];
  return value ? { label: field.customFieldConfigDisplayName, value } : undefined;
}

/** Whoever tries the next version out invites people into the present one. */
function webAddress(): string {
  // If the present host equals the beta host, the production host is printed; otherwise the
  // present one is.
  const { webappHostname, betaWebappHostname, productionWebappHostname } = BASE_CONFIG.settings;
  const isBeta = webappHostname === betaWebappHostname;
  return `https://${isBeta ? productionWebappHostname : webappHostname}`;
}

/**
 * Built on the same address as the printed one, so a code scanned from a beta page also opens
 * production.
 */
function registrationLink(code: string): string {
  const { serverTenantKey } = BASE_CONFIG.settings;
  return `${webAddress()}/#/external/register?code=${code}&tenantKey=${serverTenantKey}`;
}
