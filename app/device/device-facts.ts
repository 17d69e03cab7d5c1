/*
 * Copies the phone's model and the installed version into Config and the error reports, through
 * onDevice.
 */
import { errorReports } from "@/base/log/error-reports";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { Config } from "@/config";
import { onDevice } from "./platform-ready";

/** Takes over what the phone says of itself, and of the app that is installed on it. */
export async function readDeviceFacts(): Promise<void> {
  await onDevice(async ({ app, facts }) => {
    Config.deviceModel = facts.model;
    try {
      // Both answers are awaited before either is stored, so one failure leaves the former version
      // and code together.
      const [version, code] = await Promise.all([app.getVersionNumber(), app.getVersionCode()]);
      // Has to be compared before the assignment below, which overwrites the build's version.
      if (version !== Config.AppVersion) {
        vlRemoteLogger.error(
          `AppConfig: Version ${version} is installed, the build is ${Config.AppVersion}`,
        );
      }
      Config.AppVersion = version;
      Config.AppVersionCode = code;
      errorReports.setExtra({ appVersion: version, appBuild: code });
    } catch (error) {
      vlRemoteLogger.error("DeviceFacts: Error reading the installed version", error);
    }
  });
}
