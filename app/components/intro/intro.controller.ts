/*
 * Builds the list of slides for the introduction from the build's settings, the language and the
 * screen width.
 */
import { VlLanguageService } from "@/base/language/vl-language.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/** Shows new people what the app can do. The build brings the pictures. */
export class IntroController extends DialogController<object, null> {
  readonly hasOnlyPictures = BASE_CONFIG.features.introWalkthrough.justScreens;
  readonly slides: { number: number; picture: string }[];

  constructor(parameters: object, closeModal: (result?: null) => void) {
    super(parameters, closeModal);
    const { noOfSlides = 0, distinguishPhoneAndTablet } = BASE_CONFIG.features.introWalkthrough;
    // The limit itself belongs to tablets: 768 gives "tablet", 767 "phone".
    const device = Config.ScreenDimensions.width >= 768 ? "tablet" : "phone";
    const end = `${inject(VlLanguageService).getLanguage()}_${distinguishPhoneAndTablet ? device : "all"}`;
    // Numbers start at 1, as in the file names: two slides in "de" on a tablet end in
    // image_1_de_tablet.jpg and image_2_de_tablet.jpg. Without a number of slides the list is
    // empty.
    this.slides = Array.from({ length: noOfSlides }, (_, index) => ({
      number: index + 1,
      picture: `${Config.imagePath}intro/image_${index + 1}_${end}.jpg`,
    }));
  }
}
