using OutGame.Auth;
using OutGame.Backend;

/// <summary>A run that the server still considers open, although nobody can go on with it.</summary>
static class OrphanedRun
{
    /// <summary>
    /// Whether the server may end it. That is so when the player can't continue it here, no message about it waits to
    /// be sent, and no save of another device waits, which may be in that run.
    /// </summary>
    public static bool MayEnd
    {
        get
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            return GameManager.Instance.CurrentState == GameManager.GameState.Camp
                && save.Continues.Waiting is null
                && !Continues.MayGoOn(save.ActiveRun)
                && !save.Identity.MayBePaid
                && !GameCloudSaveAdapter.Instance.IsExchanging
                && DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Count == 0;
        }
    }
}
