using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>
/// Zeriz's counter in the camp. What lies there, and what may be done with it, says an <see cref="OfferVisit"/>: a
/// package for a limited time, three that are bought one after the other (the steps), or supplies for a board of
/// prizes.
/// </summary>
public sealed class LimitedPackagePopupUI : PopupUI
{
    const float LongestReadingSeconds = 300,
        LongestClosingSeconds = 10;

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

    /// <summary>Whether the counter can show a package. It can show any that has an id.</summary>
    public static bool CanDisplayPackageId(string packageId) => !string.IsNullOrWhiteSpace(packageId);

    /// <summary>A key of the game's texts, or words of the server's own.</summary>
    public static string ResolvePackageTitle(string packageId, string? fallback) =>
        Game.Of<Content>().Find<OfferTitle>(packageId)?.title.Name
        ?? (string.IsNullOrEmpty(fallback) ? packageId : fallback);

    public bool IsShowingPackage(string packageId) => IsOpen && _shown is PackageVisit shown && shown.Id == packageId;

    public void OpenPackage(string packageId)
    {
        // The offer may have ended a moment before its door goes.
        if (LimitedPackageCampService.IsAvailableOnCamp(packageId))
            Show(new PackageVisit(this, packageId, Offers.Now.TakeSource(packageId)));
        else
            OfferDoors.Refresh();
    }

    /// <returns>Whether it is seen now.</returns>
    public bool OpenStepUpBundle(IReadOnlyList<PackageEntry> entries, string bundleKey)
    {
        if (entries.Count == 0)
            return false;
        Show(new StepsVisit(this, bundleKey, Offers.Now.TakeSource(bundleKey), entries));
        Offers.Steps.MarkIntroduced(bundleKey);
        return true;
    }

    /// <summary>Supplies for a board of prizes.</summary>
    /// <returns>Whether it is seen now.</returns>
    public bool OpenPickupPackage(string? packageId, string? periodId)
    {
        if (PickupPackagePolicy.Find(packageId, periodId) is not { } supplies)
            return false;
        Show(new SuppliesVisit(this, supplies.Package.Id, supplies.Period));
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

    internal bool Shows(OfferVisit visit) => _shown == visit;

    internal void Refresh()
    {
        if (_shown is { IsOver: false } shown)
            shown.ShowAnew();
    }

    /// <summary>Lays a single package on the counter. The visit may then add the time, or lock the button.</summary>
    /// <param name="name">A key of the game's texts, or the server's own words.</param>
    /// <param name="about">Names the text in which Zeriz speaks of it. Without one she says something usual.</param>
    internal void Lay(PackageEntry entry, string name, string about)
    {
        package.Object.IsOn = true;
        bundle.Object.IsOn = false;
        // In the server's words, marks mean nothing.
        title.isPlain = true;
        title.WriteBy(() => Game.Of<Texts>().Get(name));
        string words = "offer.about." + about;
        this.about.Show(Game.Of<Texts>().Find(words) is null ? "offer.about" : words);
        worthTag.Object.IsOn = entry.EfficiencyMultiplier > 0;
        worth.Show("shop.worth", entry.EfficiencyMultiplier);
        goods.Show(entry.Rewards);
        price.WriteBy(() => Game.Of<Texts>().Format("offer.buy", IAPManager.Instance.GetLocalizedPrice(entry.Id)));
        buy.Object.IsOn = true;
        buy.isPressable = true;
        notToday.Object.IsOn = false;
        remainTime.Object.IsOn = false;
    }

    /// <summary>Lays the steps there instead.</summary>
    internal void Lay(IReadOnlyList<PackageEntry> entries)
    {
        package.Object.IsOn = false;
        bundle.Object.IsOn = true;
        title.Show("offer.steps");
        about.Show("offer.steps_about");
        for (int i = 0; i < steps.Length; i++)
            steps[i].Show(i < entries.Count ? entries[i] : null);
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
        if (Stage == PopupStage.Open)
            _shown?.Look(Clock);
    }

    void Show(OfferVisit next)
    {
        OpenWith(() =>
        {
            _shown = next;
            next.Show();
            Sfx.Play(SfxId.UI_PopupSmallOpen);
        });
        goods.Drop();
        for (int i = 0; i < steps.Length; i++)
            steps[i].good.Drop(i);
    }

    void Buy(string? product)
    {
        if (_shown is { IsOver: false } shown && IAPManager.Instance.TryGetPackage(product, out PackageEntry? package))
            shown.Buy(package);
    }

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
