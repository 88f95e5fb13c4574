using Engine;
using OutGame.Backend;

/// <summary>On a button with a die: the server's own page tells how often what comes.</summary>
public sealed class OddsButton : Component
{
    /// <summary>The part of the page that this screen is about.</summary>
    public string part = "";

    protected override void Created() =>
        Object.Need<Button>().Clicked += () => ServerPages.Open(ServerPages.Odds, part);
}
