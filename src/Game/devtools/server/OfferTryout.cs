using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>In the camp of the real game: home again at a press, as somebody to whom the next offer is made.</summary>
public sealed class OfferTryout : Tryout
{
    protected override void Created()
    {
        On("home", Key.B, static () => BackendClient.Ask(GoHome()).Watch("going home"));
        On("end", Key.X, End);
        On("steps", Key.T, static () => BackendClient.Ask(LearnUsage()).Watch("what leads to the steps"));
        On("supplies", Key.U, static () =>
            PopupCanvasManager.Instance.GetLimitedPackagePopup().OpenPickupPackage(null, null)
        );
    }

    /// <summary>After the first summons, so that there is something to offer.</summary>
    static async Task GoHome()
    {
        await BackendClients.Save.SetHeroPickUpTutorialDoneAsync(CancellationToken.None);
        GameManager.Instance.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
    }

    /// <summary>Two days have passed.</summary>
    static void End()
    {
        foreach (string package in LimitedPackageCampService.CampPackageIds)
            if (LimitedPackageCampService.TryGetOfferState(package, out IapLimitedOfferStateFb? offer))
                offer.ExpiresAt = LimitedPackageCampService.GetServerNowEpochMs();
        LimitedPackageCampService.ReapplyOfferTimesToCatalog();
    }

    /// <summary>As if he had looked at a board of prizes and played a run since.</summary>
    static async Task LearnUsage()
    {
        string account = LimitedPackageCampService.ResolveAccountScopeUid();
        LimitedPackageCampService.NotifyStepUpUsageDetailClosed(account);
        SaveLoadDataManager.Instance.Local.limitedPackageStepUpUsageRunCompleted = true;
        await ShopManager.Instance.RefreshDimensionSummonConfigAsync(forceRefresh: false);
        await GoHome();
    }
}
