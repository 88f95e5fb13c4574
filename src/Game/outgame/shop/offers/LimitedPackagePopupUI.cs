using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>
/// Zeriz's counter in the camp. It shows one of three things: a package for a limited time, a bundle of three packages
/// that are bought one after the other (the steps), or supplies for a board of prizes. The time of a package begins
/// when the player has really seen it, and it can't be bought before the server has confirmed that.
/// </summary>
public sealed class LimitedPackagePopupUI : PopupUI
{
    const float LongestReadingSeconds = 300,
        LongestClosingSeconds = 10,
        FarewellSeconds = 1.5f;

    public required Text title,
        about,
        remainTime,
        worth,
        price;
    public required Box worthTag,
        package,
        bundle,
        notTodayCheck;
    public required OfferGoods goods;
    public required OfferStep[] steps;
    public required Button buy,
        notToday,
        notNow;

    /// <summary>What is shown. Null while the popup is closed.</summary>
    OfferVisit? _shown;

    /// <summary>Whether the player has ticked that he doesn't want to see this offer again today.</summary>
    bool _isSilenced;

    StoreChanges Changes => field ??= new(Refresh);
    static CampOffers Offers => LimitedPackageCampService.Own;
    static ShopManager Shop => ShopManager.Instance;
    static IAPManager Store => IAPManager.Instance;

    /// <summary>Whether the counter can show a package. It can show any that has an id.</summary>
    public static bool CanDisplayPackageId(string packageId) => !string.IsNullOrWhiteSpace(packageId);

    /// <summary>A key of the game's texts, or words of the server's own.</summary>
    public static string ResolvePackageTitle(string packageId, string? fallback) =>
        Game.Of<Content>().Find<OfferTitle>(packageId)?.title.Name
        ?? (string.IsNullOrEmpty(fallback) ? packageId : fallback);

    public bool IsShowingPackage(string packageId) =>
        IsOpen && _shown is { IsPackage: true } shown && shown.Id == packageId;

    public void OpenPackage(string packageId)
    {
        // The offer may have ended a moment before its door goes.
        if (LimitedPackageCampService.IsAvailableOnCamp(packageId))
            Show(new(packageId, Offers.Now.TakeSource(packageId)));
        else
            OfferDoors.Refresh();
    }

    /// <returns>Whether it is seen now.</returns>
    public bool OpenStepUpBundle(IReadOnlyList<PackageEntry> entries, string bundleKey)
    {
        if (entries.Count == 0)
            return false;
        Show(new(bundleKey, Offers.Now.TakeSource(bundleKey)) { Steps = entries });
        Offers.Steps.MarkIntroduced(bundleKey);
        return true;
    }

    /// <summary>Supplies for a board of prizes.</summary>
    /// <returns>Whether it is seen now.</returns>
    public bool OpenPickupPackage(string? packageId, string? periodId)
    {
        if (PickupPackagePolicy.Find(packageId, periodId) is not { } supplies)
            return false;
        Show(new(supplies.Package.Id, OfferArrival.Manual) { Period = supplies.Period });
        return true;
    }

    public IEnumerator Co_OpenPackageAndWaitUntilClosed(string packageId)
    {
        if (!LimitedPackageCampService.IsAvailableOnCamp(packageId))
            yield break;
        yield return Co_WaitUntilFullyClosed();
        OpenPackage(packageId);
        yield return Co_WaitUntilRead();
    }

    public IEnumerator Co_OpenStepUpBundleAndWaitUntilClosed(IReadOnlyList<PackageEntry> entries, string bundleKey)
    {
        yield return Co_WaitUntilFullyClosed();
        if (OpenStepUpBundle(entries, bundleKey))
            yield return Co_WaitUntilRead();
    }

    public IEnumerator Co_WaitUntilFullyClosed()
    {
        Close();
        yield return Wait.While(() => Object.IsOn || UIManager.Instance.IsTransitioning, LongestClosingSeconds);
    }

    protected override void Created()
    {
        base.Created();
        buy.Authored += () => Buy(_shown?.Id);
        foreach (OfferStep step in steps)
            step.buy.Authored += () => Buy(step.Package?.Id);
        notNow.Authored += Close;
        notToday.Authored += () => Silence(!_isSilenced);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Changes.Listen();
    }

    protected override void Disabled()
    {
        Changes.Leave();
        base.Disabled();
    }

    protected override void Dismissed()
    {
        if (_shown is not { } shown)
            return;
        _shown = null;
        shown.End(_isSilenced);
        Silence(false);
        OfferDoors.Refresh();
    }

    protected override void Update()
    {
        if (_shown is not { } shown || Stage != PopupStage.Open)
            return;
        // Seen means that a whole picture of it was on the screen, so it counts one step later.
        if (!shown.IsInSight)
            shown.IsInSight = true;
        else if (!shown.IsSeen)
        {
            shown.See();
            if (shown.IsPackage)
                Confirm(shown).Watch("an offer that was seen");
        }
        if (shown.LeavesAt is { } end)
        {
            if (Clock.IsRealOver(end))
                Close();
        }
        else if (Clock.IsRealOver(shown.CountedAt + 1))
            Count(shown);
    }

    void Show(OfferVisit next)
    {
        OpenWith(() =>
        {
            _shown = next;
            Fill(next);
            Sfx.Play(SfxId.UI_PopupSmallOpen);
        });
        if (next.Steps is null)
            goods.Drop();
        else
            for (int i = 0; i < steps.Length; i++)
                steps[i].good.Drop(i);
    }

    void Refresh()
    {
        if (_shown is not { LeavesAt: null } shown)
            return;
        if (shown.IsPackage && !Shop.Packages.CanBuy(shown.Id))
        {
            if (shown.IsOrdered)
                goods.Tick();
            Say(shown, shown.IsOrdered ? "offer.bought" : "offer.over");
        }
        else
            Fill(shown);
    }

    void Fill(OfferVisit shown)
    {
        package.Object.IsOn = shown.Steps is null;
        bundle.Object.IsOn = shown.Steps is not null;
        if (shown.Steps is { } entries)
        {
            title.Show("offer.steps");
            about.Show("offer.steps_about");
            for (int i = 0; i < steps.Length; i++)
                steps[i].Show(i < entries.Count ? entries[i] : null);
        }
        else if (shown.Find(out int left) is { } entry)
            Fill(shown, entry, left);
        else
            Close();
    }

    void Fill(OfferVisit shown, PackageEntry entry, int left)
    {
        // The name may be the server's own, in which marks mean nothing.
        title.isPlain = true;
        string name = shown.Period is { titleLocalizationKey.Length: > 0 } period
            ? period.titleLocalizationKey
            : ResolvePackageTitle(entry.Id, entry.Name);
        title.WriteBy(() => Game.Of<Texts>().Get(name));
        string words = "offer.about." + (shown.Period is null ? entry.Id : PickupPackagePolicy.Category);
        about.Show(Game.Of<Texts>().Find(words) is null ? "offer.about" : words);
        worthTag.Object.IsOn = entry.EfficiencyMultiplier > 0;
        worth.Show("shop.worth", entry.EfficiencyMultiplier);
        goods.Show(entry.Rewards);
        price.WriteBy(() => Game.Of<Texts>().Format("offer.buy", Store.GetLocalizedPrice(entry.Id)));
        buy.Object.IsOn =
            shown.Period is not null
            || Store.IsProductAvailableForPurchase(entry.Id) && LimitedPackageCampService.IsAvailableOnCamp(entry.Id);
        buy.isPressable = shown.Period is not null || shown.IsConfirmed;
        notToday.Object.IsOn = shown.IsPackage;
        remainTime.Object.IsOn = true;
        if (shown.Period is not null)
            remainTime.Show("offer.left", left);
        else
            Count(shown);
    }

    /// <summary>Called once a second: shows how long the offer lasts, and ends the visit when that is over.</summary>
    void Count(OfferVisit shown)
    {
        shown.CountedAt = Clock.RealTime;
        if (shown.Period is { } period)
        {
            if (Shop.Packages.ServerNow is { } now && now >= period.endUtc)
                Close();
        }
        else if (shown.IsPackage && Store.Catalog.Find(shown.Id) is { } entry)
            ShowTimeLeft(shown, entry);
    }

    void ShowTimeLeft(OfferVisit shown, PackageEntry entry)
    {
        bool isTimed = LimitedPackageRemainTimeUtil.TryGetRemaining(entry, out TimeSpan rest);
        remainTime.Object.IsOn = isTimed;
        if (!isTimed)
            return;
        TimeLeft left = new((long)rest.TotalMilliseconds);
        if (left != shown.Left)
            remainTime.Show("time.clock", left);
        shown.Left = left;
        if (rest <= TimeSpan.Zero)
            Say(shown, "offer.over");
    }

    static bool IsTimeOver(PackageEntry entry) =>
        LimitedPackageRemainTimeUtil.TryGetRemaining(entry, out TimeSpan left) && left <= TimeSpan.Zero;

    /// <summary>Tells why nothing can be bought here any more, and closes a moment later.</summary>
    void Say(OfferVisit shown, string why)
    {
        shown.LeavesAt = Clock.RealTime + FarewellSeconds;
        price.Show(why);
        buy.isPressable = false;
        OfferDoors.Refresh();
    }

    async Task Confirm(OfferVisit shown)
    {
        ServerAnswer<LimitedPackageMetadataFb> answer = await shown.Confirm();
        if (answer.Granted is not null)
        {
            shown.IsConfirmed = true;
            if (_shown == shown)
                Refresh();
            else
                shown.TellClosed("close");
        }
        else if (_shown == shown)
        {
            // A player who has opened it himself reads why it closes.
            if (shown.IsManual)
                PurchaseFlow.ShowFailure(answer.IsOffline ? SystemMessages.Unreachable : StoreMessages.NotForSale);
            Close();
        }
        OfferDoors.Refresh();
    }

    void Buy(string? product)
    {
        if (_shown is not { LeavesAt: null } shown || !Store.TryGetPackage(product, out PackageEntry? entry))
            return;
        if (shown.Period is { } period)
        {
            if (shown.Find(out _) is null)
                return;
            Store.PurchasePickupPackage(product, period.periodId);
        }
        else if (shown.IsPackage && IsTimeOver(entry))
            Say(shown, "offer.over");
        else if (CanOrder(shown, entry))
        {
            shown.IsOrdered = true;
            Store.Purchase(product);
        }
    }

    static bool CanOrder(OfferVisit shown, PackageEntry entry) =>
        shown.IsPackage
            ? shown.IsConfirmed && LimitedPackageCampService.IsAvailableOnCamp(entry.Id)
            : OfferBook.IsForSale(entry);

    /// <summary>Sets whether the player wants to see this offer again today.</summary>
    void Silence(bool isSilenced)
    {
        _isSilenced = isSilenced;
        notTodayCheck.Object.IsOn = isSilenced;
    }

    /// <summary>
    /// Waits until the popup has closed, but only for some minutes: the player may have left the room.
    /// </summary>
    IEnumerator Co_WaitUntilRead()
    {
        OfferVisit? mine = _shown;
        yield return Wait.While(() => mine is not null && _shown == mine, LongestReadingSeconds);
        // Otherwise the player has opened another offer meanwhile.
        if (_shown is null || _shown == mine)
            yield return Co_WaitUntilFullyClosed();
    }
}
