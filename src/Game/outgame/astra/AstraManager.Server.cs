using Engine;
using OutGame.Backend;

/// <summary>What the server says to the upgrades. Those that it has yet to hear of stay as they are here.</summary>
public partial class AstraManager
{
    /// <summary>Bought on this device since the game began.</summary>
    int _bought;

    /// <summary>An upgrade was refused, so the levels here may be too high.</summary>
    bool _wasRefused;

    /// <summary>The one that is being answered isn't among them.</summary>
    static bool IsAnyUntold => UntoldChanges.Count(static item => item.type == QueueItemType.AstraUpgradeStat) > 0;

    /// <summary>What the server says to an upgrade.</summary>
    /// <param name="asked">When it was sent, if anybody knows.</param>
    public void ApplyAstraUpgradeServerResult(
        AstraUpgradeStatResponse response,
        RewardSettlement.ReadTicket? asked = null
    )
    {
        PassService.InvalidateCachesForAstraProgress();
        // A repeated answer tells of the time of the first.
        Take(response.newAttackLevel, response.newHpLevel, isNewest: !response.idempotent);
        TakeSeeds(response.newStarSeedBalance, response.idempotent, asked ?? RewardSettlement.CaptureReadTicket());
        if (_wasRefused && response.idempotent && !IsAnyUntold)
            SyncFromServerInBackground("upgrade_repeated");
        // What grows back depends on the gifts.
        Purse.NotifySatietyChanged();
    }

    /// <param name="reason">"queue_rejected" after the server has refused an upgrade.</param>
    public void SyncFromServerInBackground(string reason)
    {
        _wasRefused |= reason == "queue_rejected";
        SyncFromServerAsync(reason).Watch("reading the upgrades");
    }

    /// <summary>As the server tells them with all that it knows of the player.</summary>
    public void TakeLevels(int attack, int health)
    {
        if (!IsAnyUntold)
            Take(attack, health, isNewest: true);
    }

    async Task SyncFromServerAsync(string reason)
    {
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        int bought = _bought;
        ServerAnswer<AstraGetStateResponse> told = await BackendClient.Ask(
            FirebaseAstraBackendClient.Instance.GetStateAsync(CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return;
        if (!IsAnyUntold)
            Take(answer.attackLevel, answer.hpLevel, isNewest: bought == _bought);
        TakeSeeds(answer.starSeedBalance, isRepeated: false, asked);
        // Something was bought and answered meanwhile.
        if (_wasRefused && bought != _bought && !IsAnyUntold)
            SyncFromServerInBackground(reason);
    }

    /// <summary>Lower levels count only when somebody has said that ours are wrong.</summary>
    void Take(int attack, int health, bool isNewest)
    {
        ServerAuthorityData server = Save.Server;
        bool takesLower = isNewest && !IsAnyUntold && (_wasRefused || server.adminProgressRollbackVersion > 0);
        (int, int) before = (server.astraAttackLevel, server.astraHpLevel);
        server.astraAttackLevel = takesLower ? attack : Math.Max(attack, server.astraAttackLevel);
        server.astraHpLevel = takesLower ? health : Math.Max(health, server.astraHpLevel);
        NormalizeServerData();
        if (takesLower)
            _wasRefused = false;
        if (before == (server.astraAttackLevel, server.astraHpLevel))
            return;
        Save.SaveAccountSoon();
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        BingoManager.Instance.Curses.ReconcileStartingCurseReductionForCurrentCamp();
        OnAstraChanged?.Invoke();
    }

    /// <summary>The purse knows what it lacks of other changes.</summary>
    static void TakeSeeds(int balance, bool isRepeated, RewardSettlement.ReadTicket asked) =>
        Purse.ApplyWalletBalancesResponse(
            new()
            {
                ok = true,
                idempotent = isRepeated,
                entries = [new() { currency = "StarSeed", amount = Math.Max(0, balance) }],
            },
            asked
        );
}
