using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>Lets somebody begin anew on a device where another account was played. Its save stays there under another name.</summary>
static class NewPlayer
{
    /// <summary>Once more, before he leaves his old hero behind.</summary>
    /// <param name="lookAgain">What he can do instead.</param>
    public static void Ask(GuestQuestion question, string reason, Func<Task> lookAgain) =>
        question.Ask(Get("title.sure"), new(Get("title.sure.new"), Get("title.sure.new_info"), Get("title.new_game"), () => Begin(reason).Watch("a new game")),
            new(Get("title.sure.old"), Get("title.sure.old_info"), AuthUiMessages.RetryName, () => lookAgain().Watch("looking for the old hero")));

    public static async Task Begin(string reason)
    {
        SaveLoadDataManager.InstanceOrNone?.SetAutoCommitSuppressed(true);
        try { await LocalSaveWriter.Instance.PutAside(); }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            // Signed out over it, the next player would find a stranger's game.
            Log.Error("[title] the old save could not be put aside", problem);
            ConnectionNotices.RestartToTitle(reason);
            return;
        }
        AuthManager.InstanceOrNone?.SignOut();
        // He has chosen not to prove who he was.
        AuthManager.ClearManualReauthRequired();
        ConnectionNotices.RestartToTitle(reason);
    }

    static string Get(string key) => Game.Of<Texts>().Get(key);
}
