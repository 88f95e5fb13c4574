using Engine;

namespace OutGame.Backend;

/// <summary>The server's web pages: its terms, the news, and the odds of everything that is drawn by chance.</summary>
public static class ServerPages
{
    public const string Odds = "/odds",
        News = "/news",
        Terms = "/terms",
        Privacy = "/privacy";

    const string NoBrowser = "browser.none";

    /// <summary>Opens a page in the player's browser and language.</summary>
    /// <param name="link">A link that begins with a slash leads to the server that the game plays on.</param>
    /// <param name="part">The part of the page to show, such as "#stones".</param>
    /// <param name="say">Shows messages on a screen where the game's own can't be seen.</param>
    public static void Open(string link, string part = "", Action<string>? say = null)
    {
        if (Find(link, part) is { } page)
            Open(page, say);
    }

    /// <summary>The odds can be read without a browser, too.</summary>
    public static void OpenOdds(string part = "") => Open(Odds, part, static message =>
        {
            if (message == NoBrowser)
                Popups.Open<OddsPopup>();
            else
                Tell(message);
        });

    /// <summary>Null for a page that may not be opened.</summary>
    public static Uri? Find(string link, string part = "") =>
        BackendEndpoints.Page(
            link.StartsWith('/')
                ? $"{BackendEndpoints.FunctionsBaseUrl}{link}?language={Game.Of<Texts>().Language}{part}"
                : link
        );

    /// <summary>
    /// Also shows a message, since the browser may open behind the game, or there may be no browser at all.
    /// </summary>
    public static void Open(Uri page, Action<string>? say = null)
    {
        say ??= Tell;
        say(Game.Of<IDesktop>().Open(page, () => say(NoBrowser)) ? "browser.opened" : NoBrowser);
    }

    static void Tell(string message) =>
        PopupCanvasManager.Instance.ShowSystemMessageType2(message, SystemMessages.UsualSeconds);
}
