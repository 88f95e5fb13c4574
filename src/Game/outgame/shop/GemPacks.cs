using OutGame.Backend;
using OutGame.IAP;

/// <summary>Each gem pack gives a bonus once. A bonus that was given never comes back.</summary>
public sealed class GemPacks(SaveLoadDataManager save)
{
    /// <summary>By product: the place in the save that says whether its bonus was given.</summary>
    static readonly IReadOnlyDictionary<string, BonusInSave> _bonuses = new Dictionary<string, BonusInSave>
    {
        [IAPManager.Product_StarGem_20] = static own => ref own.shineCrystalFirstPurchaseGranted20,
        [IAPManager.Product_StarGem_120] = static own => ref own.shineCrystalFirstPurchaseGranted120,
        [IAPManager.Product_StarGem_600] = static own => ref own.shineCrystalFirstPurchaseGranted600,
        [IAPManager.Product_StarGem_1200] = static own => ref own.shineCrystalFirstPurchaseGranted1200,
        [IAPManager.Product_StarGem_2000] = static own => ref own.shineCrystalFirstPurchaseGranted2000,
        [IAPManager.Product_StarGem_5000] = static own => ref own.shineCrystalFirstPurchaseGranted5000,
    };

    delegate ref bool BonusInSave(ServerAuthorityData own);

    ServerAuthorityData Server => save.Server;

    public bool WasBonusGiven(string? productId) =>
        _bonuses.TryGetValue(productId ?? "", out BonusInSave? bonus) && bonus(Server);

    public void MarkBonusGiven(string? productId, bool isSaved)
    {
        if (!_bonuses.TryGetValue(productId ?? "", out BonusInSave? bonus))
            return;
        bonus(Server) = true;
        if (isSaved)
            save.SaveAccountSoon();
    }

    public void Take(IapShineCrystalTierFirstPurchaseStateResponse? response, bool isAnswerOfNow, bool isSaved)
    {
        if (response is null)
            return;
        Server.shineCrystalFirstPurchaseGranted20 |= response.HasPurchasedShineCrystal20;
        Server.shineCrystalFirstPurchaseGranted120 |= response.HasPurchasedShineCrystal120;
        Server.shineCrystalFirstPurchaseGranted600 |= response.HasPurchasedShineCrystal600;
        Server.shineCrystalFirstPurchaseGranted1200 |= response.HasPurchasedShineCrystal1200;
        Server.shineCrystalFirstPurchaseGranted2000 |= response.HasPurchasedShineCrystal2000;
        Server.shineCrystalFirstPurchaseGranted5000 |= response.HasPurchasedShineCrystal5000;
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
}
