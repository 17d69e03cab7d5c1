/** What flies over the screen during an effect, and how. Lengths are in pixels, times in seconds. */
interface Flight {
  /**
   * The drawing does not read it: whoever shows the effect ends it after so long, while the swarms
   * stop earlier by their own time.
   */
  seconds: number;
  colors: readonly string[];
  opacity: number;
  isPaper?: boolean;
  /** Lies behind it, where it needs the dark. */
  ground?: string;
  /** So many at once, again and again until the time for it is over. */
  swarm: { count: number; every: number; until: number };
  /** How the things of one swarm begin. */
  begin(width: number, height: number): () => Start;
  /** Pulls down, or up. */
  gravity?: number;
  /** How far they sway. */
  sway?: number;
  lifetime: number;
}

interface Start {
  x: number;
  y: number;
  /** Each second. */
  speedX: number;
  speedY: number;
  size: number;
}

interface Thing extends Start {
  color: string;
  age: number;
  turn: number;
}

const between = (least: number, most: number) => least + Math.random() * (most - least);
const oneOf = <T>(all: readonly T[]): T => all[Math.floor(Math.random() * all.length)]!;

/** In all directions from one place. */
function burst(x: number, y: number, speed: number, size: number): Start {
  const direction = between(0, 2 * Math.PI);
  // Different speeds spread a swarm over a disc instead of a ring: with 700, from 140 to 700
  // pixels a second.
  const own = between(0.2, 1) * speed;
  return { x, y, speedX: Math.cos(direction) * own, speedY: Math.sin(direction) * own, size };
}

/** From below the screen, as wide as it is. */
const rising =
  (speed: number, sizes: [number, number]) => (width: number, height: number) => () => {
    // The size comes first because the place needs it: a thing begins by its own size below the
    // edge, out of sight.
    const size = between(...sizes);
    const speedY = -between(0.6, 1) * speed;
    return { x: between(0, width), y: height + size, speedX: between(-20, 20), speedY, size };
  };

export const FLIGHTS = {
  confetti: {
    seconds: 4,
    colors: ["#1E00FF", "#FF0061", "#E1FF00", "#00FF9E"],
    opacity: 1,
    isPaper: true,
    swarm: { count: 50, every: 1.5, until: 3.5 },
    begin: (width, height) => () => burst(width / 2, height * 0.3, 700, 14),
    gravity: 500,
    lifetime: 4,
  },
  fireworks: {
    seconds: 10,
    colors: ["#FFD447", "#FF6B6B", "#6BCBFF", "#B58CFF", "#7CFFB2"],
    opacity: 1,
    ground: "rgb(0 0 0 / 0.5)",
    swarm: { count: 70, every: 0.6, until: 8.5 },
    // The place is chosen outside the answered function, once a swarm, so that all its sparks come
    // from one point.
    begin(width, height) {
      const [x, y] = [between(0.15, 0.85) * width, between(0.15, 0.5) * height];
      return () => burst(x, y, 320, 4);
    },
    gravity: 120,
    lifetime: 1.5,
  },
  bubbles: {
    seconds: 5,
    colors: ["#7FD1F5", "#A5E3F0", "#C9B8F5", "#F5C3E0"],
    opacity: 0.6,
    swarm: { count: 6, every: 0.25, until: 4 },
    begin: rising(420, [10, 45]),
    sway: 30,
    lifetime: 5,
  },
  bigCircles: {
    seconds: 10,
    colors: [
      "#3998D0",
      "#2EB6AF",
      "#A9BD33",
      "#FEC73B",
      "#F89930",
      "#F45623",
      "#D62E32",
      "#EB586E",
      "#9952CF",
    ],
    opacity: 0.52,
    swarm: { count: 3, every: 0.8, until: 9 },
    begin: rising(260, [40, 100]),
    lifetime: 10,
  },
  seaAnemone: {
    seconds: 6,
    colors: ["#FF0000"],
    opacity: 0.6,
    swarm: { count: 12, every: 0.1, until: 5 },
    begin: (width, height) => () => burst(width / 2, height / 2, 360, 8),
    sway: 60,
    lifetime: 4,
  },
  snow: {
    seconds: 10,
    colors: ["#FFFFFF"],
    opacity: 0.9,
    ground: "rgb(0 0 0 / 0.5)",
    swarm: { count: 8, every: 0.15, until: 9 },
    begin: (width) => () => {
      const size = between(3, 9);
      return { x: between(0, width), y: -size, speedX: 0, speedY: between(60, 180), size };
    },
    sway: 40,
    lifetime: 10,
  },
} satisfies Record<string, Flight>;

/** Draws it until the answered function is called. */
export function fly(canvas: HTMLCanvasElement, flight: Flight): () => void {
  const pen = canvas.getContext("2d")!;
  const { innerWidth: width, innerHeight: height, devicePixelRatio: density } = window;
  // Setting the size resets the pen, so it is scaled afterwards. With a density of 2, a page 400
  // wide gets 800 real pixels, and all else still reckons in those of the page.
  canvas.width = width * density;
  canvas.height = height * density;
  pen.scale(density, density);
  const { swarm, gravity = 0, sway = 0 } = flight;
  const begun = performance.now();
  let before = begun;
  let swarms = 0;
  let things: Thing[] = [];

  function draw(now: number): void {
    // Asked for first, so that the answered function finds the frame that is still to come.
    frame = requestAnimationFrame(draw);
    // The time of a frame may lie a little before the one read at the start; nothing is to move
    // backwards.
    const passed = Math.max(0, now - before) / 1000;
    const time = (now - begun) / 1000;
    before = now;
    // Each swarm is due at its number times the interval, at most one a frame: confetti comes at
    // 0, 1.5 and 3 seconds, since 4.5 lies beyond 3.5.
    if (time >= swarms * swarm.every && time < swarm.until) {
      swarms++;
      const begin = flight.begin(width, height);
      for (let count = 0; count < swarm.count; count++) {
        const turn = between(0, 2 * Math.PI);
        things.push({ ...begin(), color: oneOf(flight.colors), age: 0, turn });
      }
    }
    pen.clearRect(0, 0, width, height);
    // What rises begins up to its size below the screen, so sizes must stay within these 100
    // pixels, or it would vanish before it is drawn.
    things = things.filter((thing) => thing.age < flight.lifetime && thing.y < height + 100);
    for (const thing of things) {
      thing.age += passed;
      thing.speedY += gravity * passed;
      // The sway changes the speed, not the place: 30 pixels a second carry a bubble about 15 to
      // each side. The turn keeps things from swaying in step.
      thing.x += (thing.speedX + Math.sin(thing.age * 2 + thing.turn) * sway) * passed;
      thing.y += thing.speedY * passed;
      drawThing(thing);
    }
  }

  function drawThing({ x, y, size, color, age, turn }: Thing): void {
    // Full until half a second is left: with 0.25 seconds to go, a bubble of 0.6 has 0.3.
    pen.globalAlpha = flight.opacity * Math.min(1, (flight.lifetime - age) * 2);
    pen.fillStyle = color;
    pen.beginPath();
    // Paper turns while it falls.
    if (flight.isPaper) pen.rect(x, y, size, Math.cos(age * 6 + turn) * size);
    else pen.arc(x, y, size / 2, 0, 2 * Math.PI);
    pen.fill();
  }

  let frame = requestAnimationFrame(draw);
  return () => cancelAnimationFrame(frame);
}
