using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Checks the number of gems that the player sees: it may never be negative, too high, or fall without a reason.
/// </summary>
/// <param name="refused">How many gems the server has refused until now.</param>
/// <param name="speak">Called with whatever is wrong.</param>
sealed class GemWatch(SaveLoadDataManager save, Func<int> refused, Action<string> speak)
{
    int _last = Shown,
        _spent = ClaimKills.Spent(save.Local.runCount);

    /// <summary>
    /// How many gems have vanished unspent. Those of a refused gift must, since it was shown at once.
    /// </summary>
    int _missing;

    public void Look()
    {
        int shown = Shown,
            spent = ClaimKills.Spent(save.Local.runCount),
            most = ClaimKills.MostGems(save.Local.runCount),
            mayMiss = refused();
        if (shown < 0)
            speak($"{shown} gems are shown");
        if (shown > most)
            speak($"{shown} gems are shown, and all gifts together come to {most}");
        _missing += Math.Max(0, _last - (spent - _spent) - shown);
        if (_missing > mayMiss)
        {
            IEnumerable<string> waiting = DurableOutboundQueue
                .SnapshotForUid(AuthRuntimeContext.Uid)
                .Select(item => $"{item.idempotencyKey} ({item.retryCount})");
            speak(
                $"{_last} gems became {shown} after {spent - _spent} were spent and {mayMiss} "
                    + $"refused. There waits {string.Join(", ", waiting)}"
            );
            _missing = mayMiss;
        }
        _last = shown;
        _spent = spent;
    }

    static int Shown => RewardSettlement.GetDisplayStarGem();
}
