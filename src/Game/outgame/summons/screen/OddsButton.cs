using Engine;
using OutGame.Backend;

/// <summary>Makes a button with a die open the server's page that tells the chances of each draw.</summary>
public sealed class OddsButton : Component
{
    /// <summary>The part of the page that this screen is about.</summary>
    public string part = "";

    protected override void Created() => Object.Need<Button>().Clicked += () => ServerPages.OpenOdds(part);
}
