using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// For developers: everything that this account can take now, and how much it has: as the player sees it, on its way,
/// and as the server counts. The server can be quick, slow, or refuse.
/// </summary>
public sealed class ServerScreen : Component
{
    const float LookSeconds = 0.4f,
        SlowSeconds = 3;

    static readonly IReadOnlyList<string> _claims =
    [
        "gameMailClaimMail",
        "dailyClaimReward",
        "gameShopExecuteExchange",
        "walletUseChocolate",
    ];

    public required Box purse;
    public required Rows offers;
    public required Tabs moods;

    readonly List<AccountCount> _lines = [];
    Dictionary<string, long> _told = [];
    bool _hasNews;

    static ServerLine Line => Game.Of<ServerConnection>().Line;

    protected override void Created()
    {
        purse.Object.GetAllInChildren(_lines, alsoInactive: true);
        moods.Chosen += static mood =>
        {
            Line.Troubled = _claims;
            Line.DelaySeconds = (Mood)mood == Mood.Slow ? SlowSeconds : 0;
            Line.IsRefusing = (Mood)mood == Mood.Refusing;
        };
        moods.Choose((int)Mood.Quick);
    }

    protected override void Enabled()
    {
        ClaimPendingOverlay.OnChanged += Hear;
        ExchangePendingOverlay.OnChanged += Hear;
        TimedChocolateService.Changed += Hear;
    }

    protected override void Disabled()
    {
        ClaimPendingOverlay.OnChanged -= Hear;
        ExchangePendingOverlay.OnChanged -= Hear;
        TimedChocolateService.Changed -= Hear;
    }

    protected override void Started() => Run(Co_Look());

    IEnumerator Co_Look()
    {
        yield return TryoutAccount.Co_Prepare();
        yield return UserCurrencyManager.Instance.InitializeCurrency();
        var claims = new ServerClaims(Lifetime);
        while (true)
        {
            _hasNews = false;
            yield return Look(claims);
            double next = Clock.RealTime + LookSeconds;
            yield return Wait.Until(() => _hasNews || Clock.IsRealOver(next));
        }
    }

    void Hear()
    {
        _hasNews = true;
        ShowPurse();
    }

    /// <summary>Only reads the server's numbers, so that those of the device stay as they are.</summary>
    async Task Look(ServerClaims claims)
    {
        Dictionary<string, long> told = [];
        ServerAnswer<object> all = await BackendClient.Ask(Read());
        // If one answer is missing, all are left out: the others alone would look as if the server counted less.
        _told = all.Granted is null ? [] : told;
        ShowPurse();

        async Task Read()
        {
            foreach (WalletBalanceEntry entry in (await BackendClients.Wallet.GetBalancesAsync(Lifetime)).entries ?? [])
                told[entry.currency] = entry.amount;
            WalletPersistentStateResponse collected = await BackendClients.Wallet.GetPersistentStateAsync(Lifetime);
            InventoryResponse bag = await FirebaseHttpClient.Instance.GetAsync<InventoryResponse>(
                "inventoryGetInventory",
                Lifetime
            );
            told["universalFragment"] = collected.universalFragment;
            told["chocolate"] = collected.chocolate + bag.timedChocolateBatches.Sum(static batch => batch.count);
            told[UntoldChanges.Satiety] = (await BackendClients.Wallet.GetSatietyAsync(Lifetime)).satiety;
            offers.Show(await claims.Read(), static (ClaimRow row, ServerClaim claim) => row.Show(claim));
        }
    }

    void ShowPurse()
    {
        foreach (AccountCount line in _lines)
            line.Show(_told);
    }

    /// <summary>In the order of the tabs.</summary>
    enum Mood
    {
        Quick,
        Slow,
        Refusing,
    }
}
