using OutGame.Backend;
using OutGame.IAP;

/// <summary>
/// Which packs of star gems have given their bonus. Each gives one with its first purchase, and never again.
/// </summary>
public sealed class GemPacks(SaveLoadDataManager save)
{
    /// <summary>By product: where the save and the server's answer say whether its bonus was given.</summary>
    static readonly IReadOnlyDictionary<string, Bonus> _bonuses = new Dictionary<string, Bonus>
    {
        [IAPManager.Product_StarGem_20] = new(
            static own => ref own.shineCrystalFirstPurchaseGranted20,
            static told => told.HasPurchasedShineCrystal20
        ),
        [IAPManager.Product_StarGem_120] = new(
            static own => ref own.shineCrystalFirstPurchaseGranted120,
            static told => told.HasPurchasedShineCrystal120
        ),
        [IAPManager.Product_StarGem_600] = new(
            static own => ref own.shineCrystalFirstPurchaseGranted600,
            static told => told.HasPurchasedShineCrystal600
        ),
        [IAPManager.Product_StarGem_1200] = new(
            static own => ref own.shineCrystalFirstPurchaseGranted1200,
            static told => told.HasPurchasedShineCrystal1200
        ),
        [IAPManager.Product_StarGem_2000] = new(
            static own => ref own.shineCrystalFirstPurchaseGranted2000,
            static told => told.HasPurchasedShineCrystal2000
        ),
        [IAPManager.Product_StarGem_5000] = new(
            static own => ref own.shineCrystalFirstPurchaseGranted5000,
            static told => told.HasPurchasedShineCrystal5000
        ),
    };

    delegate ref bool BonusInSave(ServerAuthorityData own);

    ServerAuthorityData Server => save.Server;

    public bool WasBonusGiven(string? productId) =>
        _bonuses.TryGetValue(productId ?? "", out Bonus? bonus) && bonus.InSave(Server);

    public void MarkBonusGiven(string? productId, bool isSaved)
    {
        if (!_bonuses.TryGetValue(productId ?? "", out Bonus? bonus))
            return;
        bonus.InSave(Server) = true;
        if (isSaved)
            save.SaveAccountSoon();
    }

    public void Take(IapShineCrystalTierFirstPurchaseStateResponse? response, bool isAnswerOfNow, bool isSaved)
    {
        if (response is null)
            return;
        foreach (Bonus bonus in _bonuses.Values)
            bonus.InSave(Server) |= bonus.InAnswer(response);
        if (isAnswerOfNow)
            Server.shineCrystalFirstPurchaseStateLastSyncUtcTicks = save.Clock.GetUtcNow().Ticks;
        if (isSaved)
            save.SaveAccountSoon();
    }

    /// <summary>Asks the server, since a pack may have been bought on another device.</summary>
    public async Task Read()
    {
        ServerAnswer<IapShineCrystalTierFirstPurchaseStateResponse> told = await BackendClient.Ask(
            BackendClients.Iap.GetShineCrystalTierFirstPurchaseStateAsync(CancellationToken.None)
        );
        if (told.Granted is { } answer)
            Take(answer, isAnswerOfNow: true, isSaved: true);
    }

    public bool ShouldAskServer(TimeSpan minimumInterval)
    {
        long last = Server.shineCrystalFirstPurchaseStateLastSyncUtcTicks,
            now = save.Clock.GetUtcNow().Ticks;
        // A last time in the future comes from a clock that was set back. It must not keep the game from asking.
        return last < 1 || last > now || now - last >= minimumInterval.Ticks;
    }

    sealed record Bonus(BonusInSave InSave, Func<IapShineCrystalTierFirstPurchaseStateResponse, bool> InAnswer);
}
