import { type FunctionalComponent, h, type PublicProps } from "vue";

interface Props {
  icon: string;
  name: string;
  /** The same words, where the mouse is to show them as well. */
  title?: string;
}

/** A sign that says something by itself: screen readers tell its name. They skip each `q-icon`. */
const NamedIcon: FunctionalComponent<Props & PublicProps> = (props) =>
  h("i", { class: "q-icon", role: "img", "aria-label": props.name }, [
    h("svg", { viewBox: "0 0 24 24", "aria-hidden": true }, [h("path", { d: props.icon })]),
  ]);
NamedIcon.props = ["icon", "name"];

export default NamedIcon;
