/** With which everybody in the demo signs in. */
export const DEMO_PASSWORD = "welcome-2026";
