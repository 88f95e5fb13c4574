using Engine;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Where a player gets the new version.</summary>
static class StartupGateStore
{
    public static bool IsThere(StartupGateResult result) => BackendEndpoints.Page(result.StoreUrl) is not null;

    /// <summary>Shows it and ends the game; false, with the game as it was, when there is none.</summary>
    public static bool Open(StartupGateResult result)
    {
        if (BackendEndpoints.Page(result.StoreUrl) is not { } page || !Game.Of<IDesktop>().Open(page)) return false;
        Game.Current.Application.Leave();
        return true;
    }
}
