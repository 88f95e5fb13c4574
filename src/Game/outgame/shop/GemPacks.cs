/// <summary>Each gem pack gives a bonus once. A bonus that was given never comes back.</summary>
public sealed class GemPacks(SaveLoadDataManager save)
{
    ServerAuthorityData Server => save.Server;

    public bool WasBonusGiven(string? productId) =>
        productId switch
        {
            "shinecrystal_20" => Server.shineCrystalFirstPurchaseGranted20,
            "shinecrystal_120" => Server.shineCrystalFirstPurchaseGranted120,
            "shinecrystal_600" => Server.shineCrystalFirstPurchaseGranted600,
            "shinecrystal_1200" => Server.shineCrystalFirstPurchaseGranted1200,
            "shinecrystal_2000" => Server.shineCrystalFirstPurchaseGranted2000,
            "shinecrystal_5000" => Server.shineCrystalFirstPurchaseGranted5000,
            _ => false,
        };

    public void MarkBonusGiven(string? productId, bool isSaved)
    {
        switch (productId)
        {
            case "shinecrystal_20":
                Server.shineCrystalFirstPurchaseGranted20 = true;
                break;
            case "shinecrystal_120":
                Server.shineCrystalFirstPurchaseGranted120 = true;
                break;
            case "shinecrystal_600":
                Server.shineCrystalFirstPurchaseGranted600 = true;
                break;
            case "shinecrystal_1200":
                Server.shineCrystalFirstPurchaseGranted1200 = true;
                break;
            case "shinecrystal_2000":
                Server.shineCrystalFirstPurchaseGranted2000 = true;
                break;
            case "shinecrystal_5000":
                Server.shineCrystalFirstPurchaseGranted5000 = true;
                break;
            default:
                return;
        }
        save.SaveAccountSoon(isSaved);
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
        save.SaveAccountSoon(isSaved);
    }

    public bool ShouldAskServer(TimeSpan minimumInterval)
    {
        (long last, long now) = (Server.shineCrystalFirstPurchaseStateLastSyncUtcTicks, save.Clock.GetUtcNow().Ticks);
        // A clock that was set back would keep it from asking for as long as it had been ahead.
        return last < 1 || last > now || now - last >= minimumInterval.Ticks;
    }
}
