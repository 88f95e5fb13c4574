using System.Globalization;
using Engine;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

namespace OutGame.IAP;

/// <summary>
/// Which offer opens by itself: at most one in an arrival, and none that the player doesn't want to see today.
/// </summary>
sealed class OfferOpenings(CampOffers offers)
{
    /// <summary>The player has opened it himself.</summary>
    public const string Manual = "manual";

    const string First = "first";

    /// <summary>Nothing may open by itself in this arrival, or something already has.</summary>
    bool _isDeferred,
        _wasShown;

    /// <summary>The offer that is about to open by itself, and why.</summary>
    (string Package, string Source)? _next;

    /// <summary>When that offer was chosen, in real time.</summary>
    double? _preparedAt;

    /// <summary>The offer that the server has chosen, with its reason. Empty for none.</summary>
    public (string Package, string Source) Pick { get; private set; } = ("", "");

    bool IsBlocked => offers.IsAsking || _isDeferred || _wasShown || offers.Book.IsHidden;

    static string Account => LimitedPackageCampService.ResolveAccountScopeUid();

    /// <summary>The day by the player's own clock, since he has said "today".</summary>
    static string Today => Game.Current.Clock.GetLocalNow().ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    public void Begin()
    {
        _isDeferred = false;
        _wasShown = false;
        _next = null;
        Pick = ("", "");
        _preparedAt = null;
    }

    public void Take(string package, string source) => Pick = (package, source);

    /// <summary>Drops the picked offer, since it was seen.</summary>
    public void DropPick() => Pick = ("", "");

    public void Defer(string reason)
    {
        if (!_isDeferred)
            Log.Info($"[offers] none opens by itself in this arrival: {reason}");
        _isDeferred = true;
    }

    public List<Candidate> Collect() =>
        IsBlocked ? []
        : offers.Steps.FindIntroduction(needsPick: true) is { } steps ? [steps]
        : [.. CollectPackages().Select(Candidate.ForPackage)];

    public List<string> CollectPackages() => !IsBlocked && CanOpen(Pick.Package) ? [Pick.Package] : [];

    public bool CanPresent(Candidate candidate)
    {
        if (IsBlocked)
            return false;
        return candidate.Presentation == LimitedPackageCampService.AutoPopupPresentation.StepUpBundle
            ? offers.Steps.FindIntroduction(needsPick: true) is not null
            : CanOpen(candidate.PackageId);
    }

    public static bool IsSuppressedToday(string package) =>
        LimitedPackagePopupPreferences.IsSuppressedToday(Account, package, Today);

    public List<string> SuppressedToday() =>
        [.. offers.Book.Packages.Prepend(LimitedPackageCampService.StepUpBundleKey).Where(IsSuppressedToday)];

    public void SuppressToday(string package)
    {
        if (LimitedPackagePopupPreferences.SuppressForToday(Account, package, Today))
            offers.Reports.Record(package, "suppress_today").Watch("what he doesn't want to see today");
    }

    public void Prepare(string package)
    {
        _next = (package, package == Pick.Package && Pick.Source.Length > 0 ? Pick.Source : First);
        _preparedAt = Game.Current.Clock.RealTime;
    }

    /// <summary>
    /// Why an offer opens. The reason counts for one opening; without one, the player has opened it himself.
    /// </summary>
    public string TakeSource(string package)
    {
        if (!offers.Book.IsOpen || _next is not var (prepared, source) || package != prepared)
            return Manual;
        _next = null;
        return source;
    }

    /// <summary>Notes that the offer is seen now.</summary>
    /// <returns>Seconds since the offer was chosen; null for one that the player has opened himself.</returns>
    public double? Present(string source)
    {
        if (IsManual(source))
            return null;
        _wasShown = true;
        double? waited = Game.Current.Clock.RealTime - _preparedAt;
        _preparedAt = null;
        return waited;
    }

    public static bool IsManual(string source) => source.Equals(Manual, StringComparison.OrdinalIgnoreCase);

    bool CanOpen(string package) =>
        LimitedPackagePopupUI.CanDisplayPackageId(package)
        && !IsSuppressedToday(package)
        && offers.Book.IsAvailable(package);
}
