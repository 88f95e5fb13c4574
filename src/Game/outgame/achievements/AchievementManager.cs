/// <summary>What can be achieved, and what it brings. Nothing so far.</summary>
public partial class AchievementManager : Singleton<AchievementManager>
{
    /// <summary>The server has told how all achievements stand.</summary>
    public void ReplaceState(AchievementStateResponse state, bool save, bool emitEvents, bool preserveLocalClaims) { }

    /// <summary>The server knows all that was done.</summary>
    public void MarkPendingProgressSynchronized() { }

    /// <summary>A reward that was shown as taken can be taken again.</summary>
    public void RemoveOptimisticClaim(string? achievementId, int tierOrder) { }

    public void RefreshFromSaveCache(bool emitEvents) { }
}
