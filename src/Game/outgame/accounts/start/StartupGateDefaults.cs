using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// Where the game can be had when the server names no page: until a store has it, the server's own news tell.
/// </summary>
public static class StartupGateDefaults
{
    public const string AndroidStoreUrl = ServerPages.News,
        IosStoreUrl = ServerPages.News;
}
