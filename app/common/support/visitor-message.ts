import { toDataUrl } from "@/base/utils/data-url";
import { PictureChoice } from "@/common/files/picture-choice";
import { Live } from "@/live";
import { inject } from "@/registry";
import { Field, required } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import { SendEmailService } from "./send-email.service";

/** What somebody without a sign-in writes to the company: an e-mail, with a picture at most. */
export class VisitorMessage extends Live {
  readonly text: Field;
  readonly form: Form;
  readonly picture = new PictureChoice(undefined, { isWholeOnPhones: true });

  constructor(beginning: string) {
    super();
    this.text = new Field(beginning, { rules: { required } });
    this.form = new Form(this.text);
  }

  get hasChanged(): boolean {
    return this.form.hasNewValues() || this.picture.hasChanged;
  }

  /** Hands it to the mail program, unless there is no text. */
  async send(subject: string, onSent: () => void): Promise<void> {
    await this.form.send(async () => {
      const { change } = this.picture;
      const files = change ? [await toDataUrl(change)] : [];
      inject(SendEmailService).sendEmailWithFiles(subject, this.text.value, files);
      onSent();
    });
  }

  end(): void {
    this.picture.end();
  }
}
