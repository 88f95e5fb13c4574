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

    bool _isAsking,
        _isOwed;

    /// <summary>
    /// Outside of the camp a run may be played whose last checkpoint is owed. Its entry must not end before it does.
    /// </summary>
    static bool IsHome =>
        GameManager.InstanceOrNone is { CurrentState: GameManager.GameState.Camp, onTransition: false };

    /// <summary>Called whenever a reward wasn't paid. Asks again and again, until all of them are.</summary>
    public void AskSoon()
    {
        _isOwed = true;
        if (!_isAsking)
            Ask().Watch("fetching the reward of a special mode");
    }

    async Task Ask()
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        _isAsking = true;
        try
        {
            int pause = FirstPauseSeconds;
            while (_isOwed)
            {
                await Task.Delay(TimeSpan.FromSeconds(pause), Game.Current.Clock);
                AccountScopedCacheCoordinator.ThrowIfLeft(account);
                if (!IsHome)
                {
                    // Or whoever comes home from a long run would wait for minutes, though the line is back.
                    pause = FirstPauseSeconds;
                    continue;
                }
                pause = Math.Min(2 * pause, LongestPauseSeconds);
                _isOwed = false;
                await UnsettledEntries.Rewards();
            }
        }
        finally
        {
            _isAsking = false;
        }
    }
}
