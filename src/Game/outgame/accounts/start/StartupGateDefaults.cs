using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// The page for a new version when the server names none. Until a store has the game, it is the server's own page of
/// news.
/// </summary>
public static class StartupGateDefaults
{
    public const string AndroidStoreUrl = ServerPages.News,
        IosStoreUrl = ServerPages.News;
}
