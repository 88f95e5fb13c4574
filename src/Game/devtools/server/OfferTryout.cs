using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>
/// In the camp of the real game: keys that bring the next limited offer, or end those that are there.
/// </summary>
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

    /// <summary>Leads home after the lesson about heroes, since offers come only to players who have had it.</summary>
    static async Task GoHome()
    {
        await BackendClients.Save.SetHeroPickUpTutorialDoneAsync(CancellationToken.None);
        GameManager.Instance.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
    }

    /// <summary>Ends all offers, as time would.</summary>
    static void End()
    {
        foreach (string package in LimitedPackageCampService.Own.Book.Packages)
            if (LimitedPackageCampService.TryGetOfferState(package, out IapLimitedOfferStateFb? offer))
                offer.ExpiresAt = LimitedPackageCampService.GetServerNowEpochMs();
        LimitedPackageCampService.ReapplyOfferTimesToCatalog();
    }

    /// <summary>Acts as if the player had looked at a board of prizes and played a run since.</summary>
    static async Task LearnUsage()
    {
        string account = LimitedPackageCampService.ResolveAccountScopeUid();
        LimitedPackageCampService.NotifyStepUpUsageDetailClosed(account);
        SaveLoadDataManager.Instance.Local.limitedPackageStepUpUsageRunCompleted = true;
        await ShopManager.Instance.Boards.Read(force: false);
        await GoHome();
    }
}
