using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>
/// Chooses the first scene of a start. A player who has been here before stands in his camp at once, and the server is
/// asked beside the game. The boot scene and the title are for players who must answer something first: new ones, and
/// those for whom an earlier start has left a question.
/// </summary>
public static class StartScene
{
    public const string Boot = "0.Boot",
        Title = "0.Title";

    /// <summary>The stored question for the player; there is none as long as he comes straight into his camp.</summary>
    const string Question = "start.question";
    const int Any = 1,
        Who = 2;

    /// <summary>
    /// True after the last player has signed out, and from a login at the title on until he has come past that.
    /// </summary>
    public static bool AsksWho => Game.Of<KeyValueStore>().GetInt(Question) == Who;

    /// <remarks>All that one start leaves for the next has a table in docs/accounts.md.</remarks>
    public static string Choose(IFiles files)
    {
        if (!files.Has(SaveLoadDataManager.FileName))
            return Boot;
        var known = new KeyValueStore(files);
        return known.Has(Question) || OpenChange.AwaitsSave(known) || known.Has(AccountDeletionRecoveryState.Key)
            ? Boot
            : GameSceneBootstrapper.Scene;
    }

    /// <summary>From now on each start begins with the title, until the player has come past it.</summary>
    public static void AskFirst()
    {
        if (!AsksWho)
            Ask(Any);
    }

    /// <summary>
    /// From now on each start asks who plays, until the player has come past the title. Otherwise he would only find a
    /// new hero.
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
