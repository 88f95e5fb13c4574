using Engine;

namespace OutGame.Backend;

/// <summary>The server's web pages: its terms, the news, and the odds of everything that is drawn by chance.</summary>
public static class ServerPages
{
    public const string Odds = "/odds",
        News = "/news",
        Terms = "/terms",
        Privacy = "/privacy";

    /// <summary>Opens a page in the player's browser and language.</summary>
    /// <param name="link">A link that begins with a slash leads to the server that the game plays on.</param>
    /// <param name="part">The part of the page to show, such as "#stones".</param>
    /// <param name="say">Shows messages on a screen where the game's own can't be seen.</param>
    /// <param name="show">Shows the page in the game if there is no browser. False if the game can't.</param>
    public static void Open(string link, string part = "", Action<string>? say = null, Func<bool>? show = null)
    {
        if (Find(link, part) is { } page)
            Open(page, say, show);
    }

    /// <summary>The odds can be read without a browser, too.</summary>
    public static void OpenOdds(string part = "") => Open(Odds, part, show: () =>
        {
            Popups.Get<OddsPopup>().Show(part);
            return true;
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
    public static void Open(Uri page, Action<string>? say = null, Func<bool>? show = null)
    {
        say ??= static message =>
            PopupCanvasManager.Instance.ShowSystemMessageType2(message, SystemMessages.UsualSeconds);
        if (Game.Of<IDesktop>().Open(page, DoWithout))
            say("browser.opened");
        else
            DoWithout();

        void DoWithout()
        {
            if (show?.Invoke() != true)
                say("browser.none");
        }
    }
}
