import { computed, reactive } from "vue";

/**
 * Knows when somebody has changed a field and left it: then there was a chance to type it right, and a mistake
 * shows before he tries to save it. `content` names what stands in it now, such as a language.
 */
export function useTried(content: () => string) {
  const changed = new Set<string>();
  const tried = reactive(new Set<string>());
  return {
    wasTried: computed(() => tried.has(content())),
    events: {
      "onUpdate:modelValue": () => void changed.add(content()),
      onBlur: () => void (changed.has(content()) && tried.add(content())),
    },
  };
}
