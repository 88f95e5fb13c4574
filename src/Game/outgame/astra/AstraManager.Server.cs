using Engine;
using OutGame.Backend;

/// <summary>What the server says to the upgrades. Purchases that it hasn't heard of yet still count here.</summary>
public sealed partial class AstraManager
{
    /// <summary>How many levels were bought on this device since the game began.</summary>
    int _bought;

    /// <summary>An upgrade was refused, so the levels here may be too high.</summary>
    bool _wasRefused;

    /// <summary>Whether purchases wait for the server, apart from one that is being answered just now.</summary>
    static bool IsAnyUntold => UntoldChanges.Count(static item => item.type == QueueItemType.AstraUpgradeStat) > 0;

    /// <summary>Takes over what the server says to an upgrade.</summary>
    /// <param name="asked">When the upgrade was sent.</param>
    public void ApplyAstraUpgradeServerResult(AstraUpgradeStatResponse response, RewardSettlement.ReadTicket asked)
    {
        PassService.InvalidateCachesForAstraProgress();
        // A repeated answer tells the levels as they were at the first one.
        Take(response.newAttackLevel, response.newHpLevel, isNewest: !response.idempotent);
        TakeSeeds(response.newStarSeedBalance, response.idempotent, asked);
        if (_wasRefused && response.idempotent && !IsAnyUntold)
            SyncFromServerInBackground("upgrade_repeated");
        // What grows back depends on the gifts.
        Purse.NotifySatietyChanged();
    }

    /// <param name="reason">"queue_rejected" after the server has refused an upgrade.</param>
    public void SyncFromServerInBackground(string reason)
    {
        _wasRefused |= reason == "queue_rejected";
        SyncFromServerAsync().Watch("reading the upgrades");
    }

    /// <summary>Takes over the levels that the server tells together with all that it knows of the player.</summary>
    public void TakeLevels(int attack, int health)
    {
        if (!IsAnyUntold)
            Take(attack, health, isNewest: true);
    }

    async Task SyncFromServerAsync()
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
        // A level was bought and answered meanwhile, so this answer may be too old to correct ours.
        if (_wasRefused && bought != _bought && !IsAnyUntold)
            SyncFromServerInBackground("bought_meanwhile");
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
        OnAstraChanged.Tell("astra");
    }

    /// <summary>The purse adds the changes that the server hasn't heard of yet.</summary>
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
