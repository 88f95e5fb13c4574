using Engine;

namespace OutGame.Backend;

/// <summary>What the server shows to people: its terms, what is new, and the odds of all that is drawn.</summary>
public static class ServerPages
{
    public const string Odds = "/odds",
        News = "/news",
        Terms = "/terms",
        Privacy = "/privacy";

    /// <summary>In the player's browser and language.</summary>
    /// <param name="link">With a slash at its start, on the server that the game plays on.</param>
    /// <param name="part">Where it is opened, such as "#stones".</param>
    /// <param name="say">For a screen that comes before the game's own messages.</param>
    public static void Open(string link, string part = "", Action<string>? say = null)
    {
        if (Find(link, part) is { } page)
            Open(page, say);
    }

    /// <summary>Null for one that may not be opened.</summary>
    /// <inheritdoc cref="Open(string, string)"/>
    public static Uri? Find(string link, string part = "") =>
        BackendEndpoints.Page(
            link.StartsWith('/')
                ? $"{BackendEndpoints.FunctionsBaseUrl}{link}?language={Game.Of<Texts>().Language}{part}"
                : link
        );

    /// <summary>He is told where to look: the browser may stand behind the game, or there may be none.</summary>
    public static void Open(Uri page, Action<string>? say = null)
    {
        say ??= static message =>
            PopupCanvasManager.Instance.ShowSystemMessageType2(message, SystemMessages.UsualSeconds);
        say(Game.Of<IDesktop>().Open(page, () => say("browser.none")) ? "browser.opened" : "browser.none");
    }
}
