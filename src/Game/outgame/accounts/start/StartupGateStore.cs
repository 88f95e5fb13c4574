using Engine;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Opens the page on which the player gets the new version.</summary>
static class StartupGateStore
{
    public static bool IsThere(StartupGateResult result) => Find(result) is not null;

    /// <summary>Opens the page and ends the game. False when there is none, and the game goes on.</summary>
    public static bool Open(StartupGateResult result)
    {
        if (Find(result) is not { } page || !Game.Of<IDesktop>().Open(page))
            return false;
        Game.Current.Application.Leave();
        return true;
    }

    /// <summary>Null for pages of the server inside the game, since they end with it.</summary>
    static Uri? Find(StartupGateResult result) =>
        result.StoreUrl.StartsWith('/') && !BackendEndpoints.IsElsewhere ? null : ServerPages.Find(result.StoreUrl);
}
