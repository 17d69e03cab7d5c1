/** The size of the window in pixels, and whether it is narrow: large text needs more room. */
export interface ScreenDimensions {
  width: number;
  height: number;
  isPhone: boolean;
  isTablet: boolean;
}

export function classifyScreen(width: number, height: number, textSize = 1): ScreenDimensions {
  const room = width / textSize;
  return {
    width,
    height,
    isPhone: room <= 530,
    isTablet: room > 530 && room <= 768,
  };
}
