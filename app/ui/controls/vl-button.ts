import { QIcon, QSpinner } from "quasar";
import { type FunctionalComponent, h, type PublicProps, type VNode } from "vue";
import { RouterLink, type RouteLocationRaw } from "vue-router";

interface Props {
  label?: string | number;
  icon?: string;
  /** After the words. */
  iconRight?: string;
  /** One of the company's: "primary", "negative" or "positive". */
  color?: string;
  /** Without a ground, with a line around it, or filled. Without any of them, it lies over the page. */
  flat?: boolean;
  outline?: boolean;
  unelevated?: boolean;
  /** A sign alone. */
  round?: boolean;
  dense?: boolean;
  disable?: boolean;
  /** At work: it shows that, and cannot be pressed. */
  loading?: boolean;
  type?: "button" | "submit";
  to?: RouteLocationRaw;
  href?: string;
}

/** The app's button. A screen has dozens: Quasar's, whose names and styles it shares, takes much longer to draw. */
const VlButton: FunctionalComponent<
  Props & PublicProps & { title?: string },
  { click: (event: MouseEvent) => void },
  { default?: () => VNode[] }
> = (props, { slots }) => {
  const { disable, loading, to, href, type = "button" } = props;
  const children = [h("span", { class: "q-focus-helper" }), contentOf(props, slots.default?.())];
  if (loading) children.push(h("span", { class: "absolute-full flex flex-center" }, h(QSpinner)));

  const look = { class: lookOf(props) };
  if (to && !disable) return h(RouterLink, { ...look, to }, () => children);
  if (href && !disable) return h("a", { ...look, href }, children);
  const onClick = loading ? swallow : type === "submit" ? takeFocus : undefined;
  // Some browsers give the focus only to buttons that ask for it.
  return h("button", { ...look, type, disabled: disable, tabindex: 0, onClick }, children);
};
VlButton.props = {
  label: [String, Number],
  icon: String,
  iconRight: String,
  color: String,
  flat: Boolean,
  outline: Boolean,
  unelevated: Boolean,
  round: Boolean,
  dense: Boolean,
  disable: Boolean,
  loading: Boolean,
  type: String,
  to: [String, Object],
  href: String,
} as never;

export default VlButton;

function contentOf({ label = "", icon, iconRight, loading }: Props, more: VNode[] = []): VNode {
  const hasWords = label !== "";
  const content = [...more];
  if (hasWords) content.unshift(h("span", { class: "block" }, label));
  if (icon) content.unshift(h(QIcon, { name: icon, left: hasWords }));
  if (iconRight) content.push(h(QIcon, { name: iconRight, right: hasWords }));
  const look = "q-btn__content text-center col items-center q-anchor--skip justify-center row";
  return h("span", { class: loading ? `${look} q-btn__content--hidden` : look }, content);
}

function lookOf({ color, flat, outline, unelevated, round, ...props }: Props): string {
  const ground = flat ? "flat" : outline ? "outline" : unelevated ? "unelevated" : "standard";
  let look = `q-btn q-btn-item non-selectable no-outline q-btn--${ground}`;
  look += round ? " q-btn--round" : " q-btn--rectangle";
  if (color) look += flat || outline ? ` text-${color}` : ` bg-${color} text-white`;
  if (props.dense) look += " q-btn--dense";
  if (props.disable) return `${look} disabled`;
  return props.loading ? look : `${look} q-btn--actionable q-focusable q-hoverable`;
}

/**
 * Whoever sends a form with the Enter key goes on from here: the keyboard of a phone closes. WebKit scrolls only a
 * moment later, to what has the focus by then, such as the beginning of a long text below a dialog.
 */
function takeFocus({ currentTarget }: Event): void {
  (currentTarget as HTMLElement).focus({ preventScroll: true });
}

function swallow(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}
