using Engine;

namespace OutGame.Boot;

/// <summary>
/// Where a start begins. Who has played here stands in his camp at once, and the server is asked beside the game. The boot scene is
/// for those who must answer something first.
/// </summary>
public static class StartScene
{
    public const string Boot = "0.Boot";

    public static string Choose(IFiles files) => files.Has(SaveLoadDataManager.FileName) ? GameSceneBootstrapper.Scene : Boot;
}
