/** Balloons or hearts rise over the screen, again and again, until they are taken away. */
export type RisingThing = "balloons" | "hearts";

const COUNT = 30;

const HEART =
  "polygon(50% 100%, 8% 55%, 0 35%, 3% 16%, 15% 4%, 30% 2%, 43% 10%, 50% 22%, 57% 10%, 70% 2%, 85% 4%, 97% 16%, 100% 35%, 92% 55%)";

/** Seconds for each way up, and how far it leads to the side. */
const WAYS = [
  [5, 0, 500],
  [6, 400, 0],
  [7, 0, 400],
  [8, 500, 0],
  [9, 300, 0],
] as const;

const below = (most: number) => Math.floor(Math.random() * most);

export function letRise(overlay: HTMLElement, kind: RisingThing): void {
  for (let count = 0; count < COUNT; count++) {
    const thing = kind === "balloons" ? makeBalloon() : makeHeart();
    overlay.append(thing);
    // Drawn for each thing, so that they do not all rise in step.
    const [seconds, from, to] = WAYS[below(WAYS.length)]!;
    // Nothing here ends it; it runs until the overlay is removed. A quarter of the way up, the
    // shift is zero and the opacity still 0.75.
    thing.animate(
      [
        { opacity: 1, translate: `${from}px 100vh` },
        { opacity: 0, translate: `${to}px -300vh` },
      ],
      { duration: seconds * 1000, easing: "ease-in", iterations: Infinity },
    );
  }
}

function makeBalloon(): HTMLElement {
  // Kept because the shadow is made of them, ten darker each. A red of 4 gives -6 there, which CSS
  // takes as 0.
  const [red, green, blue] = [below(255), below(255), below(255)];
  const balloon = document.createElement("div");
  Object.assign(balloon.style, {
    width: "105px",
    height: "125px",
    margin: `${below(200)}px 0 0 ${below(50)}px`,
    borderRadius: "75% 75% 70% 70%",
    background: `rgb(${red} ${green} ${blue} / 0.7)`,
    boxShadow: `inset -7px -3px 10px rgb(${red - 10} ${green - 10} ${blue - 10} / 0.7)`,
  });
  // Its upper margin is as high as the balloon, so it hangs from the lower edge.
  const string = document.createElement("div");
  Object.assign(string.style, {
    width: "1px",
    height: "75px",
    margin: "125px auto 0",
    background: "#fdfd96",
  });
  balloon.append(string);
  return balloon;
}

function makeHeart(): HTMLElement {
  // From 46 to 125, as the draw ends at 79. One number serves both sides, so that the heart keeps
  // its shape.
  const size = 125 - below(80);
  const heart = document.createElement("div");
  Object.assign(heart.style, {
    width: `${size}px`,
    height: `${size}px`,
    background: `rgb(${below(255)} ${below(255)} ${below(255)})`,
    clipPath: HEART,
  });
  return heart;
}
