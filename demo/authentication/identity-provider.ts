/*
 * Plays the sign-in pages of an outside provider. The first page lists the accounts that may use
 * it, each as a link that carries the whole question of the app, so nothing is kept between the
 * two requests. Choosing one stores a new token for that person in world.companyLogins, where the
 * outbound login of the app looks it up and removes it.
 */
import { randomUUID } from "node:crypto";
import type { Service } from "../server";
import type { DemoUser } from "../user/users";

interface Question {
  redirect_uri: string;
  state: string;
  nonce: string;
}

/**
 * Stands in for the identity provider of a company, an outside service: people choose who they are, and
 * go back to the app with a token of the provider.
 */
export const identityProvider: Service = (app, world) => {
  app.get<{ Querystring: Question }>("/authorize", async ({ query }, reply) => {
    const accounts = world.users.filter((user) => user.outboundAuthenticationEnabled);
    return reply.type("text/html").send(accountPage(accounts, query));
  });

  app.get<{ Querystring: Question & { userId: string } }>("/choose", async ({ query }, reply) => {
    const accessToken = randomUUID();
    world.companyLogins.set(accessToken, query.userId);
    // The state goes back unchanged, so that the app can match the answer to its question.
    const answer = new URLSearchParams({ access_token: accessToken, state: query.state });
    // Browsers do not send the part after "#" to a server, so the token stays with the page.
    return reply.redirect(`${query.redirect_uri}#${answer}`);
  });

  app.get<{ Querystring: { post_logout_redirect_uri: string } }>(
    "/logout",
    async ({ query }, reply) => reply.redirect(query.post_logout_redirect_uri),
  );
};

function accountPage(accounts: DemoUser[], question: Question): string {
  const links = accounts.map(({ id, firstname, lastname, username }) => {
    // The link is relative: "choose" resolves next to "authorize", under whatever prefix this
    // service is mounted.
    const query = new URLSearchParams({ ...question, userId: id });
    return `<a href="choose?${query}"><b>${firstname} ${lastname}</b><br>${username}</a>`;
  });
  return `<!doctype html>
    <html lang="en">
      <meta name="viewport" content="width=device-width" />
      <meta name="color-scheme" content="light dark" />
      <title>Northgate accounts</title>
      <style>
        body { display: grid; gap: 0.75rem; max-width: 22rem; margin: 15vh auto; padding: 0 1rem; font: 1rem/1.4 system-ui; }
        h1 { font-size: 1.25rem; }
        a { padding: 0.75rem 1rem; border: 1px solid; border-radius: 8px; color: inherit; text-decoration: none; }
      </style>
      <h1>Northgate: choose your account</h1>
      ${links.join("")}
    </html>`;
}
