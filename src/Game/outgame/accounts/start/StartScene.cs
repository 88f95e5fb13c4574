using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>
/// Where a start begins. Who has played here stands in his camp at once, and the server is asked beside the game. The
/// boot scene and the title are for those who must answer something first: who is new, and whom an earlier start has
/// found something to ask.
/// </summary>
public static class StartScene
{
    public const string Boot = "0.Boot",
        Title = "0.Title";

    const string Question = "start.question";
    const int Any = 1,
        Who = 2;

    /// <summary>Whoever has played here has signed out.</summary>
    public static bool AsksWho => Game.Of<KeyValueStore>().GetInt(Question) == Who;

    public static string Choose(IFiles files)
    {
        if (!files.Has(SaveLoadDataManager.FileName))
            return Boot;
        var known = new KeyValueStore(files);
        // On the way to another account his own save may not be there yet.
        return
            known.Has(Question) || known.Has(TransitionIntent.StartedKey) || known.Has(AccountDeletionRecoveryState.Key)
            ? Boot
            : GameSceneBootstrapper.Scene;
    }

    /// <summary>From now on each start begins with the title, until he has come past it.</summary>
    public static void AskFirst()
    {
        if (!AsksWho)
            Ask(Any);
    }

    /// <summary>
    /// From now on each start asks who he is, or he would only find a new hero there. Also until he has come past it.
    /// </summary>
    public static void AskWho() => Ask(Who);

    public static void Answered()
    {
        Game.Of<KeyValueStore>().Delete(Question);
        Game.Of<KeyValueStore>().Flush();
    }

    static void Ask(int question)
    {
        Game.Of<KeyValueStore>().SetInt(Question, question);
        Game.Of<KeyValueStore>().Flush();
    }
}
