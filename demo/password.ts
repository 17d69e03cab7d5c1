/** All demo accounts share it. It opens nothing outside the demo. */
export const DEMO_PASSWORD = "welcome-2026";
