/*
 * Answers whether the signed-in person may create groups or chats: the tenant must have the
 * feature enabled, and its protection setting must let this person through.
 */
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";

/**
 * Read anew on each call, so changed properties count at once.
 */
const company = () => inject(TenantConfigurationService).getTenantProperties();
const isAllowed = (protection: "createGroupProtection" | "createRapidGroupProtection") =>
  inject(AppSystemService).isProtectedButAllowedForCurrentUser(company()[protection]);

export const mayCreateGroups = () =>
  Boolean(company().groupEnabled) && isAllowed("createGroupProtection");

export const mayCreateChats = () =>
  Boolean(company().rapidGroupEnabled) && isAllowed("createRapidGroupProtection");
