import { vlRemoteLogger } from "@/base/log/remote-logger";

/** Runs steps in their order. One that fails, at once or later, is reported and stops none of the others. */
export function runSteps(steps: Record<string, () => unknown>): void {
  for (const [name, step] of Object.entries(steps)) void runStep(name, step);
}

async function runStep(name: string, step: () => unknown): Promise<void> {
  try {
    await step();
  } catch (error) {
    vlRemoteLogger.error(`AppConfig, ${name}: error`, error);
  }
}
