/** A record that the back end answers. Some networks answer with success, and with nothing. */
export async function savedRecord<R extends object>(answer: Promise<R>, id: keyof R): Promise<R> {
  const record = await answer;
  if (!record?.[id]) throw new Error("The answer holds no record");
  return record;
}
