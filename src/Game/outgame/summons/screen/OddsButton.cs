using Engine;
using OutGame.Backend;

/// <summary>On a button with a die: the server's own page tells how often what comes.</summary>
public sealed class OddsButton : Component
{
    protected override void Created()
    {
        if (Object.Get<Button>() is not { } button) throw new InvalidOperationException($"{this} is on no button.");
        button.Clicked += static () => ServerPages.Open(ServerPages.Odds);
    }
}
