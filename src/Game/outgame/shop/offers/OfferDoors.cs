using Engine;

namespace OutGame.IAP;

/// <summary>The doors of all offers in the camp, each as long as it lasts.</summary>
public sealed class OfferDoors : Component
{
    readonly StoreChanges _changes = new(Refresh);

    public static void Refresh()
    {
        List<CampGuest> doors =
        [
            .. LimitedPackageCampService.CampPackageIds.Where(LimitedPackageCampService.IsAvailableOnCamp).Select(Of),
        ];
        ArrivalOffers offers = LimitedPackageCampService.Own;
        if (offers.Steps.HasDoor)
            doors.Add(Steps(offers));
        Game.Own<CampGuestList>().Set(CampGuest.Kind.Offer, doors);
    }

    protected override void Enabled()
    {
        _changes.Listen();
        Game.Of<Texts>().Changed += Refresh;
        Refresh();
    }

    protected override void Disabled()
    {
        _changes.Leave();
        Game.Of<Texts>().Changed -= Refresh;
    }

    static CampGuest Of(string package)
    {
        OfferBook book = LimitedPackageCampService.Own.Book;
        PackageEntry? entry = IAPManager.Instance.Catalog.Find(package);
        IapLimitedOfferStateFb? offer = book.Find(package);
        long end = offer is { ShowNew: false, ExpiresAt: > 0 } ? offer.ExpiresAt : 0;
        return new(
            CampGuest.Kind.Offer,
            Game.Of<Texts>().Get(LimitedPackagePopupUI.ResolvePackageTitle(package, entry?.Name)),
            PictureOf(entry),
            end,
            () => PopupCanvasManager.Instance.OpenLimitedPackage(package)
        )
        {
            IsNew = book.IsNew(package),
            HasNews = book.IsNew(package),
            SilencedOn =
                offer is { ReminderEligible: true } && OfferOpenings.IsSuppressedToday(package)
                    ? DailyResetPolicy.DayKey()
                    : null,
            Seen = () => LimitedPackageCampService.NotifyOfferImpression(package, "camp_icon"),
        };
    }

    static CampGuest Steps(ArrivalOffers offers) =>
        new(
            CampGuest.Kind.Offer,
            Game.Of<Texts>().Get("offer.steps_door"),
            Game.Of<Content>().Get<Picture>("icons/stairs"),
            0,
            static () => PopupCanvasManager.Instance.OpenStepUpPackage()
        )
        {
            HasNews = !offers.Steps.IsIntroduced,
            Seen = static () =>
                LimitedPackageCampService.NotifyOfferImpression(LimitedPackageCampService.StepUpBundleKey, "camp_icon"),
        };

    /// <summary>The picture of the first thing that a package holds.</summary>
    static Picture PictureOf(PackageEntry? entry) =>
        entry?.Rewards is [var first, ..]
        && AccountItems.ItemOf(first.Type) is { } item
        && DataManager.Instance.ItemDB.GetItemByID((int)item)?.itemIcon is { } icon
            ? icon
            : Game.Of<Content>().Get<Picture>("icons/present");
}
