using Engine;

namespace OutGame.Boot;

/// <summary>
/// Where a start begins. Who has played here stands in his camp at once, and the server is asked beside the game. The boot scene
/// and the title are for those who must answer something first: who is new, and whom an earlier start has found something to ask.
/// </summary>
public static class StartScene
{
    public const string Boot = "0.Boot", Title = "0.Title";

    const string Question = "start.question";

    public static string Choose(IFiles files) => files.Has(SaveLoadDataManager.FileName) && !new KeyValueStore(files).Has(Question) ? GameSceneBootstrapper.Scene : Boot;

    /// <summary>From now on each start begins with the title, until he has come past it.</summary>
    public static void AskFirst()
    {
        Game.Of<KeyValueStore>().SetInt(Question, 1);
        Game.Of<KeyValueStore>().Flush();
    }

    public static void Answered()
    {
        Game.Of<KeyValueStore>().Delete(Question);
        Game.Of<KeyValueStore>().Flush();
    }
}
