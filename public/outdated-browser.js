// Says in the language of the browser that it is too old. Written in what the oldest of them can read.
(function () {
  // By two-letter language, first the warning and then the text of the link.
  var texts = {
    cs: [
      "Tento prohlížeč je na tuto aplikaci příliš starý a už není bezpečný.",
      "Stáhnout aktuální prohlížeč",
    ],
    de: [
      "Dieser Browser ist zu alt für diese App und nicht mehr sicher.",
      "Aktuellen Browser holen",
    ],
    es: [
      "Este navegador es demasiado antiguo para esta aplicación y ya no es seguro.",
      "Descargar un navegador actual",
    ],
    fr: [
      "Ce navigateur est trop ancien pour cette application et n’est plus sûr.",
      "Télécharger un navigateur à jour",
    ],
    it: [
      "Questo browser è troppo vecchio per questa app e non è più sicuro.",
      "Scarica un browser aggiornato",
    ],
    pl: [
      "Ta przeglądarka jest za stara dla tej aplikacji i nie jest już bezpieczna.",
      "Pobierz aktualną przeglądarkę",
    ],
    pt: [
      "Este navegador é demasiado antigo para esta aplicação e já não é seguro.",
      "Transferir um navegador atual",
    ],
    ru: [
      "Этот браузер слишком стар для приложения и больше не безопасен.",
      "Скачать современный браузер",
    ],
    uk: [
      "Цей браузер застарий для цього застосунку й більше не безпечний.",
      "Завантажити сучасний браузер",
    ],
  };
  // "de-AT" becomes "de". Old versions of Internet Explorer know userLanguage alone, and the empty
  // text keeps slice from failing if both are missing.
  var language = (navigator.language || navigator.userLanguage || "").slice(0, 2);
  var notice = document.getElementById("outdated-browser");
  // For other languages the text that already stands in the page remains.
  if (!texts[language]) return;
  // Screen readers choose their pronunciation by this.
  notice.lang = language;
  // Changes the text node in front of the link and not the whole content, which would remove the
  // link. The space keeps the two apart.
  notice.firstChild.nodeValue = texts[language][0] + " ";
  notice.getElementsByTagName("a")[0].firstChild.nodeValue = texts[language][1];
})();
