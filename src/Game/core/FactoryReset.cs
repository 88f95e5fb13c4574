using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A tool for developers: makes this device forget everything that was played, and begins the game anew. The account on
/// the server stays.
/// </summary>
static class FactoryReset
{
    /// <summary>
    /// How all keys begin under which the camp notes, for any account, that it has shown something new.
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
        // This game goes on for a moment. If it saved once more, the old save would replace the new one.
        using (save.HoldBack())
            if (await kept && await TryWriteNew())
            {
                save.HoldBackForGood();
                return true;
            }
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
