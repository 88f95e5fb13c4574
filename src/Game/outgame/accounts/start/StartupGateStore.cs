using Engine;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Where a player gets the new version.</summary>
static class StartupGateStore
{
    public static bool IsThere(StartupGateResult result) => Find(result) is not null;

    /// <summary>Shows it and ends the game; false, with the game as it was, when there is none.</summary>
    public static bool Open(StartupGateResult result)
    {
        if (Find(result) is not { } page || !Game.Of<IDesktop>().Open(page))
            return false;
        Game.Current.Application.Leave();
        return true;
    }

    /// <summary>The server inside the game ends with it, and its pages too.</summary>
    static Uri? Find(StartupGateResult result) =>
        result.StoreUrl.StartsWith('/') && !BackendEndpoints.IsElsewhere ? null : ServerPages.Find(result.StoreUrl);
}
