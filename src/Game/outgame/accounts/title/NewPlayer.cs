using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>Lets somebody begin anew on a device where another account was played. Its save stays there under another name.</summary>
static class NewPlayer
{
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
        ConnectionNotices.RestartToTitle(reason);
    }
}
