using Engine;
using OutGame.Auth;

/// <summary>
/// Fetches rewards that the server has not paid at the end of a run. The player has read what he gets, and wants to
/// spend it before he closes the game or enters another mode.
/// </summary>
sealed class OwedRewards
{
    const int FirstPauseSeconds = 15,
        LongestPauseSeconds = 240;

    bool _isAsking;

    /// <summary>
    /// Outside of the camp a run may be played whose last checkpoint is owed. Its entry must not end before it does.
    /// </summary>
    static bool IsHome =>
        GameManager.InstanceOrNone is { CurrentState: GameManager.GameState.Camp, onTransition: false };

    /// <summary>Asks again and again, until nothing is owed any more.</summary>
    public void AskSoon()
    {
        if (!_isAsking)
            Ask().Watch("fetching the reward of a special mode");
    }

    async Task Ask()
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        _isAsking = true;
        try
        {
            for (int pause = FirstPauseSeconds; ; pause = Math.Min(2 * pause, LongestPauseSeconds))
            {
                await Task.Delay(TimeSpan.FromSeconds(pause), Game.Current.Clock);
                AccountScopedCacheCoordinator.ThrowIfLeft(account);
                List<EventAttemptPendingStore.PendingEventAttempt> owed = EntryList.All.FindAll(static entry =>
                    entry is { ServerTakesPrice: true, IsOwed: true, CanGoOn: false }
                );
                if (owed.Count == 0)
                    return;
                foreach (EventAttemptPendingStore.PendingEventAttempt entry in owed)
                    if (IsHome)
                        await EntryReward.ClaimAgain(entry);
            }
        }
        finally
        {
            _isAsking = false;
        }
    }
}
