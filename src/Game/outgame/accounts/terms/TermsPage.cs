using Engine;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Shows the terms in the game itself to players who have no browser.</summary>
public sealed class TermsPage : Component
{
    public required Text title,
        words;
    public required Button closeButton;

    /// <summary>Opens a page of the terms in the browser, or here if there is none.</summary>
    /// <param name="say">Shows messages on a screen where the game's own can't be seen.</param>
    public void Open(string link, Action<string>? say = null) =>
        ServerPages.Open(link, say: say, show: () => Show(link));

    protected override void Created() => closeButton.Clicked += () => Object.IsOn = false;

    protected override void Disabled() => Object.IsOn = false;

    /// <summary>False for terms that the game doesn't know: another server may have its own.</summary>
    bool Show(string link)
    {
        if (
            Object.Parent is not { IsActive: true }
            || BackendEndpoints.IsElsewhere
            || Game.Of<Content>().Find<HousePage>(link.TrimStart('/')) is not { } page
        )
            return false;
        title.Show(page.title);
        words.WriteBy(() => string.Join("\n\n", page.text.Select(Game.Of<Texts>().Get)));
        Object.IsOn = true;
        // Back from here, the frame mustn't lie around the button that agrees to everything.
        KeyCursor.Instance.OfferNext(closeButton);
        return true;
    }
}
