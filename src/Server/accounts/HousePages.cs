/*
 * Serves public pages as HTML in the reader's language. TryAnswer takes the path without its slash
 * as a page name, and Find turns that into a function which yields a title and a body once the
 * language is known. Write then puts both into the layout that the pages share. The title travels
 * as plain text and the body as finished HTML, so whoever builds a body must encode it.
 */
using System.Net;
using System.Text;
using Microsoft.AspNetCore.Http;

namespace Server;

/// <summary>The server's public web pages: terms and privacy, news, and the odds of all draws.</summary>
sealed class HousePages(Content content, TimeProvider clock)
{
    /// <summary>Answers the request if it is for one of these pages, and returns false otherwise.</summary>
    public async Task<bool> TryAnswer(HttpContext context)
    {
        // Nothing has been written to the response when this returns false, so the caller can
        // still answer the request in another way. A HEAD request is turned down too.
        if (
            !HttpMethods.IsGet(context.Request.Method)
            || context.Request.Path.Value is not ['/', .. var name]
            || Find(name) is not { } page
        )
            return false;
        // The links at the foot of a page set this parameter, so a choice made there beats the
        // browser's header. An empty "?language=" counts as no choice.
        string asked = context.Request.Query["language"].ToString() is { Length: > 0 } chosen
            ? chosen
            : context.Request.Headers.AcceptLanguage.ToString();
        Words words = Words.In(content, asked);
        context.Response.ContentType = "text/html; charset=utf-8";
        // Browsers then load nothing but the inline style: a script, picture or style sheet added
        // to the layout stays blocked until this policy allows it.
        context.Response.Headers.ContentSecurityPolicy = "default-src 'none'; style-src 'unsafe-inline'";
        await context.Response.Body.WriteAsync(
            Encoding.UTF8.GetBytes(Write(page(words), words.Language)),
            context.RequestAborted
        );
        return true;
    }

    /// <summary>
    /// Null means that there is no such page. The two fixed names are compared first, so a
    /// HousePage with one of those names would never be shown.
    /// </summary>
    Func<Words, (string Title, string Text)>? Find(string name)
    {
        if (name == OddsPage.Name)
            return words =>
            {
                SummonOdds odds = content.Get<SummonOdds>(SummonOdds.ResourceName);
                (string title, string text) = OddsPage.Write(odds, words, [.. content.All<PrizeBoard>()]);
                return (
                    title,
                    text + StoneOddsPage.Write(content.Get<StoneSettings>(StoneSettings.ResourceName), words)
                );
            };
        if (name == Notices.PageName)
        {
            long now = clock.GetUtcNow().ToUnixTimeMilliseconds();
            return words => Notices.WritePage(content, words, GameDays.KeyAt(now));
        }
        // Each paragraph is encoded here because Write inserts the body as it is.
        return content.Find<HousePage>(name) is { } page
            ? words =>
                (
                    words[page.title],
                    string.Concat(page.text.Select(paragraph => $"<p>{WebUtility.HtmlEncode(words[paragraph])}</p>"))
                )
            : null;
    }

    string Write((string Title, string Text) page, string language)
    {
        string title = WebUtility.HtmlEncode(page.Title);
        // The address holds only a query, so the browser stays on the same page and replaces the
        // earlier choice.
        IEnumerable<string> others = Words
            .Offered(content)
            .Where(other => other.Name != language)
            .Select(static other => $"<a href=\"?language={other.Name}\">{other.title}</a>");
        return $$"""
            <!doctype html>
            <html lang="{{language}}">
            <meta charset="utf-8"><meta name="viewport" content="width=device-width">
            <title>{{title}}</title>
            <style>
            body { margin: 0; background: #150c22; font: 1.15rem/1.6 system-ui, sans-serif; color: #3a2348 }
            main { max-width: 38rem; margin: 2rem auto; padding: 1.5rem 2rem }
            main { background: #f1ddb0; border: .4rem solid #9c2f5a; border-radius: 1rem }
            a { color: #6a3fc0 }
            table { border-collapse: collapse; width: 100%; margin: 1rem 0 }
            th, td { padding: .35rem .5rem; border-bottom: .1rem solid #c8a078; text-align: right }
            th:first-child { text-align: left }
            </style>
            <main><h1>{{title}}</h1>{{page.Text}}<p>{{string.Join(" · ", others)}}</p></main>
            </html>
            """;
    }
}
