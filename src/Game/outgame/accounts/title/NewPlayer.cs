using Engine;
using OutGame.Analytics;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>
/// Begins a new game on a device where another account was played. The old save stays there under another name.
/// </summary>
static class NewPlayer
{
    public const string Failed = "title.new_game.failed";

    /// <summary>Asks once more, before the player leaves his old hero behind.</summary>
    /// <param name="lookAgain">What the player can do instead.</param>
    public static void Ask(AuthUiController title, string reason, Func<Task> lookAgain) =>
        title.question.Ask(
            Get("title.sure"),
            new(Get("title.sure.new"), Get("title.sure.new_info"), Get("title.new_game"), () =>
                Begin(title, reason, lookAgain).Watch("a new game")
            ),
            new(Get("title.sure.old"), Get("title.sure.old_info"), AuthUiMessages.RetryName, () =>
                lookAgain().Watch("looking for the old hero")
            )
        );

    /// <returns>False when the disk refuses to put the old save aside. Then nothing has changed.</returns>
    public static async Task<bool> Begin(string reason)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        using IDisposable held = save.HoldBack();
        try
        {
            await LocalSaveWriter.Instance.PutAside();
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            // The account stays signed in, or the next player would find a stranger's game.
            Log.Warning($"[title] the old save could not be put aside: {problem.Message}");
            return false;
        }
        save.HoldBackForGood();
        AuthManager.Instance.SignOut();
        ConnectionNotices.RestartToTitle(reason);
        return true;
    }

    static async Task Begin(AuthUiController title, string reason, Func<Task> lookAgain)
    {
        if (!await Begin(reason))
            title.Tell(
                Get("title.closed"),
                Get(Failed),
                AuthUiMessages.RetryName,
                StartupRetryTelemetry.ModeNone,
                "disk_refused",
                () =>
                {
                    Ask(title, reason, lookAgain);
                    return Task.CompletedTask;
                }
            );
    }

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
