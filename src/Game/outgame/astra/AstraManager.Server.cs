using Engine;
using OutGame.Backend;

/// <summary>
/// Keeps the levels in step with the server. A purchase counts here at once and reaches the server later, so an answer
/// of the server may be older than what the game knows. Higher levels are therefore taken over, and lower ones only if
/// the levels here are known to be wrong, because the server has refused a purchase or has reset the account. While
/// purchases are on their way, lower levels never count, and higher ones only in the answer to one of them.
/// </summary>
public sealed partial class AstraManager
{
    /// <summary>How many levels were bought on this device since the game began.</summary>
    int _bought;

    /// <summary>The server has refused a purchase, so the levels here may be too high.</summary>
    bool _wasRefused;

    /// <summary>
    /// Whether purchases still wait for the server. One whose answer is just being handled doesn't count.
    /// </summary>
    static bool IsAnyUntold => UntoldChanges.Count(static item => item.type == QueueItemType.AstraUpgradeStat) > 0;

    /// <summary>Takes over the server's answer to a purchase.</summary>
    /// <param name="asked">Taken when the purchase was sent.</param>
    public void ApplyAstraUpgradeServerResult(AstraUpgradeStatResponse response, ReadTicket asked)
    {
        PassService.InvalidateCachesForAstraProgress();
        // An answer that the server repeats has the levels of the first time, which may be old by now.
        Take(response.newAttackLevel, response.newHpLevel, isNewest: !response.idempotent);
        TakeSeeds(response.newStarSeedBalance, response.idempotent, asked);
        // A repeated answer is too old to correct the levels after a refusal.
        if (_wasRefused && response.idempotent && !IsAnyUntold)
            SyncFromServerInBackground("upgrade_repeated");
        // One of the gifts raises how much satiety grows back.
        Purse.NotifySatietyChanged();
    }

    /// <param name="reason">
    /// "queue_rejected" after the server has refused a purchase; otherwise it changes nothing.
    /// </param>
    public void SyncFromServerInBackground(string reason)
    {
        _wasRefused |= reason == "queue_rejected";
        SyncFromServerAsync().Watch("reading the upgrades");
    }

    /// <summary>Takes over levels that came with an answer about the whole account.</summary>
    public void TakeLevels(int attack, int health)
    {
        if (!IsAnyUntold)
            Take(attack, health, isNewest: true);
    }

    async Task SyncFromServerAsync()
    {
        int bought = _bought;
        ServerAnswer<AstraGetStateResponse> told = await BackendClient.Ask(
            BackendClients.Astra.GetStateAsync(CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return;
        if (!IsAnyUntold)
            Take(answer.attackLevel, answer.hpLevel, isNewest: bought == _bought);
        TakeSeeds(answer.starSeedBalance, isRepeated: false, told.Asked);
        // A level was bought and confirmed meanwhile, so this answer was too old to correct the levels here.
        if (_wasRefused && bought != _bought && !IsAnyUntold)
            SyncFromServerInBackground("bought_meanwhile");
    }

    /// <param name="isNewest">Whether no purchase was made since the server had these levels.</param>
    void Take(int attack, int health, bool isNewest)
    {
        ServerAuthorityData server = Save.Server;
        bool takesLower = isNewest && !IsAnyUntold && (_wasRefused || server.adminProgressRollbackVersion > 0);
        (int, int) before = (server.astraAttackLevel, server.astraHpLevel);
        server.astraAttackLevel = takesLower ? attack : Math.Max(attack, server.astraAttackLevel);
        server.astraHpLevel = takesLower ? health : Math.Max(health, server.astraHpLevel);
        if (takesLower)
            _wasRefused = false;
        if (before == (server.astraAttackLevel, server.astraHpLevel))
            return;
        Save.SaveAccountSoon();
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        BingoManager.Instance.Curses.ReconcileStartingCurseReductionForCurrentCamp();
        OnAstraChanged.Tell("astra");
    }

    /// <summary>Hands the balance to the purse, which adds the changes that the server hasn't heard of yet.</summary>
    static void TakeSeeds(int balance, bool isRepeated, ReadTicket asked) =>
        Purse.Currencies.TakeBalance(ItemIDType.StarSeed, balance, asked, isRepeated).Watch("reading the purse");
}
