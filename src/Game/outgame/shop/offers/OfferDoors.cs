/*
 * Turns what can be bought now into the camp's doors. Refresh reads the offer book and the steps,
 * makes one CampGuest for each, and hands the whole list to CampGuestList. While the component is
 * enabled, a change of the texts runs Refresh again, since the titles are looked up when a door is
 * made.
 */
using Engine;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>The camp's doors to the offers, each as long as its offer lasts.</summary>
public sealed class OfferDoors : Component
{
    readonly StoreChanges _changes = new(Refresh);

    public static void Refresh()
    {
        CampOffers offers = LimitedPackageCampService.Own;
        // Available is empty until the server has answered to this arrival, and is sorted by
        // DisplayOrder; the steps are added behind it.
        List<CampGuest> doors = [.. offers.Book.Available.Select(static found => Of(found.Offer, found.Package))];
        if (offers.Steps.HasDoor)
            doors.Add(Steps(offers));
        // An empty list is handed over too, as when the book is closed and there are no steps.
        Game.Own<CampGuestList>().Set(CampGuest.Kind.Offer, doors);
    }

    protected override void Enabled()
    {
        _changes.Listen();
        Game.Of<Texts>().Changed += Refresh;
        Refresh();
    }

    /// <summary>
    /// Refresh is static, so this delegate equals the one added in Enabled and is removed. The list
    /// of doors stays as it is.
    /// </summary>
    protected override void Disabled()
    {
        _changes.Leave();
        Game.Of<Texts>().Changed -= Refresh;
    }

    /// <summary>
    /// A new offer gets 0 as its end; OfferBook.Begin clears ShowNew and writes ExpiresAt, so the
    /// next Refresh passes the real end.
    /// </summary>
    static CampGuest Of(IapLimitedOfferStateFb offer, PackageEntry package) =>
        new(
            CampGuest.Kind.Offer,
            Game.Of<Texts>().Get(LimitedPackagePopupUI.ResolvePackageTitle(package.Id, package.Name)),
            PictureOf(package),
            offer.ShowNew ? 0 : offer.ExpiresAt,
            () => PopupCanvasManager.Instance.OpenLimitedPackage(package.Id)
        )
        {
            IsNew = offer.ShowNew,
            HasNews = offer.ShowNew,
            SilencedOn = offer.ReminderEligible && SilencedOffers.Has(package.Id) ? DailyResetPolicy.DayKey() : null,
            Seen = () => LimitedPackageCampService.NotifyOfferImpression(package.Id, "camp_icon"),
        };

    static CampGuest Steps(CampOffers offers) =>
        new(
            CampGuest.Kind.Offer,
            Game.Of<Texts>().Get("offer.steps_door"),
            Game.Of<Content>().Get<Picture>("icons/stairs"),
            EndsAtUtcMs: 0,
            static () => PopupCanvasManager.Instance.OpenStepUpPackage()
        )
        {
            HasNews = !offers.Steps.IsIntroduced,
            Seen = static () =>
                LimitedPackageCampService.NotifyOfferImpression(LimitedPackageCampService.StepUpBundleKey, "camp_icon"),
        };

    /// <summary>The picture of the first thing that a package holds.</summary>
    static Picture PictureOf(PackageEntry package) =>
        package.Rewards is [var first, ..] && ExchangeGoods.PictureOf(AccountItems.ItemOf(first.Type)) is { } icon
            ? icon
            : Game.Of<Content>().Get<Picture>("icons/present");
}
