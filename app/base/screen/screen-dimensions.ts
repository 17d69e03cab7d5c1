/** The size of the window in pixels, and the one class of width that it falls into: large text needs more. */
export interface ScreenDimensions {
  width: number;
  height: number;
  isPhone: boolean;
  isTablet: boolean;
  isDesktop: boolean;
  isLargeScreen: boolean;
  isLargerThan1500px: boolean;
}

export function classifyScreen(width: number, height: number, textSize = 1): ScreenDimensions {
  const room = width / textSize;
  return {
    width,
    height,
    isPhone: room <= 530,
    isTablet: room > 530 && room <= 768,
    isDesktop: room > 768 && room <= 1024,
    isLargeScreen: room > 1024 && room <= 1500,
    isLargerThan1500px: room > 1500,
  };
}
