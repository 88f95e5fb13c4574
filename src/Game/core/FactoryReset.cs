using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// For those who build the game: this device forgets what was played, and the game begins anew. The account on the
/// server stays.
/// </summary>
static class FactoryReset
{
    /// <summary>
    /// The keys of all novelties that the camp has shown begin with it, whichever account has seen them.
    /// </summary>
    const string ShownInCamp = "camp_content_unlock_";

    public static async Task Run()
    {
        if (!ReleaseChannelGate.AllowCheatMenu())
        {
            Log.Error("[account] only developers may reset the game; players end their account in the settings");
            return;
        }
        KeyValueStore settings = Game.Of<KeyValueStore>();
        bool isDone = await ForgetSave();
        settings.DeleteAll(ShownInCamp);
        if (isDone)
        {
            settings.Delete(BackendEtagCache.Key);
            GameCloudSaveAdapter.ForceLocalFreshStartOnNextPull();
        }
        settings.Flush();
        if (isDone)
            ConnectionNotices.RestartToTitle("factory_reset");
        else
            Log.Error("[GameManager] FactoryReset: the save could not be written");
    }

    /// <summary>
    /// Puts an empty save in the place of this device's save; the game must begin anew with it. False when the disk
    /// refuses: then the old save stays.
    /// </summary>
    static async Task<bool> ForgetSave()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Task<bool> kept = save.SaveToDisk();
        // What this game still does until it ends belongs to the old save, and would come after the new one.
        save.SetAutoCommitSuppressed(true);
        if (await kept && await TryWriteNew())
            return true;
        save.SetAutoCommitSuppressed(false);
        // The refused new save would still count as the newest one.
        save.SaveGame();
        return false;

        static async Task<bool> TryWriteNew()
        {
            try
            {
                await LocalSaveWriter.Instance.WriteAsync(
                    Encoding.UTF8.GetBytes(new SaveText().Write(NewSave.Create()))
                );
                return true;
            }
            catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
            {
                Log.Error("[save] the new save could not be written", problem);
                return false;
            }
        }
    }
}
