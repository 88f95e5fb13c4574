using Engine;
using OutGame.Backend;

/// <summary>On a button with a die: the server's own page tells how often what comes.</summary>
public sealed class OddsButton : Component
{
    /// <summary>The part of the page that this screen is about.</summary>
    public string part = "";

    protected override void Created()
    {
        if (Object.Get<Button>() is not { } button)
            throw new InvalidOperationException($"{this} is on no button.");
        button.Clicked += () => ServerPages.Open(ServerPages.Odds, part);
    }
}
