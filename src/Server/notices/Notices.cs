/*
 * Picks announcements out of the content and words them for three readers. The game gets those
 * that Today allows for the account, in all their languages. Push messages look up one
 * announcement in one language through WordsOf, and Editions uses the names from Today to notice a
 * change. The web page knows no account, so it goes by the day alone. Nothing is stored here.
 */
using System.Net;
using System.Text.Json;

namespace Server;

/// <summary>Sends current announcements to the games, and shows all of them on a web page.</summary>
static class Notices
{
    public const string PageName = "news";

    /// <summary>
    /// Title and text travel as JSON text holding every language, so the game picks one. The last
    /// day counts in full: the end is one millisecond before the next day starts.
    /// </summary>
    [Function("noticeListActive")]
    static NoticeListResponse List(Account account) =>
        new()
        {
            ok = true,
            notices =
            [
                .. Today(account)
                    .Select(static notice => new NoticeBackendEntry
                    {
                        noticeId = notice.Name,
                        titleKey = JsonSerializer.Serialize(notice.title),
                        contentKey = JsonSerializer.Serialize(notice.text),
                        iconUrl = notice.picture,
                        priority = notice.priority,
                        autoCloseDuration = notice.seconds,
                        // The game would take 0 to mean that there are no dates at all.
                        startAtMs = notice.from.Length > 0 ? GameDays.StartOf(notice.from) : 1,
                        endAtMs =
                            notice.to.Length > 0
                                ? GameDays.StartOf(notice.to) + GameDays.DayMs - 1
                                : DateTimeOffset.MaxValue.ToUnixTimeMilliseconds(),
                    }),
            ],
        };

    public static IEnumerable<Notice> Today(Account account)
    {
        // The age is measured from the moment the account was made, not in calendar days: with
        // onlyFirstDays = 3, an account made at noon stops seeing the notice at noon three days
        // later. 0 means no limit.
        long here = account.NowMs - account.MadeAtMs;
        return Of(account.Content)
            .Where(notice =>
                notice.IsToldOn(account.Day)
                && (notice.onlyFirstDays == 0 || here < notice.onlyFirstDays * GameDays.DayMs)
            );
    }

    /// <summary>The title and text of an announcement; null if there is none in this language.</summary>
    public static (string Title, string Text)? WordsOf(Account account, string notice, string language) =>
        account.Content.Find<Notice>(notice) is { } found && found.title.TryGetValue(language, out string? title)
            ? (title, found.text[language])
            : null;

    /// <summary>Writes the web page, which also shows announcements that are over.</summary>
    public static (string Title, string Text) WritePage(Content content, Words words, string day)
    {
        return (
            words["page.news"],
            string.Concat(
                Of(content)
                    .Where(notice => notice.HasBegunOn(day))
                    .Select(notice => $"<h2>{Safe(Said(notice.title))}</h2><p>{Safe(Said(notice.text))}</p>")
            )
        );

        // A notice without the page's language falls back to English, so it needs an "en" entry or
        // the whole page fails.
        string Said(Dictionary<string, string> texts) =>
            texts.GetValueOrDefault(GameLanguage.PlainNameOf(words.Language)) ?? texts["en"];
        static string Safe(string text) => WebUtility.HtmlEncode(text);
    }

    /// <summary>
    /// The name settles ties, which keeps the order steady; Editions joins the names in this order,
    /// so a different order would look like a change.
    /// </summary>
    static IEnumerable<Notice> Of(Content content) =>
        content
            .All<Notice>()
            .OrderByDescending(static notice => notice.priority)
            .ThenByDescending(static notice => notice.from, StringComparer.Ordinal)
            .ThenBy(static notice => notice.Name, StringComparer.Ordinal);
}
