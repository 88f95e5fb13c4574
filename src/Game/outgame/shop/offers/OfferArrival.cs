using Engine;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

namespace OutGame.IAP;

/// <summary>
/// One arrival in the camp: whether the server has said what is offered now, and which offer opens by itself. Each
/// arrival is a new object, so that a late answer to an earlier one changes nothing.
/// </summary>
/// <param name="id">The server knows the arrival by it. Empty as long as the player isn't in the camp.</param>
sealed class OfferArrival(CampOffers offers, string id)
{
    /// <summary>The player has opened the offer himself.</summary>
    public const string Manual = "manual";

    const string First = "first";

    /// <summary>At most one offer opens by itself. That has happened, or it may not happen any more.</summary>
    bool _isOver;

    /// <summary>The offer that is about to open by itself, and why.</summary>
    (string Package, string Source)? _next;

    /// <summary>When that offer was chosen, in real time.</summary>
    double? _preparedAt;

    public string Id => id;

    /// <summary>Until the server has answered, the camp shows no offer.</summary>
    public bool IsAnswered { get; private set; }

    /// <summary>Whether it is still being read what is offered. Until that is known, nothing opens by itself.</summary>
    public bool IsAsking { get; set; }

    /// <summary>The offer that the server has chosen, with its reason. Empty for none.</summary>
    public (string Package, string Source) Pick { get; private set; } = ("", "");

    bool MayOpen => !_isOver && !IsAsking && offers.Book.IsShown;

    public void Take(string package, string source)
    {
        IsAnswered = true;
        Pick = (package, source);
    }

    /// <summary>Drops the picked offer, since it was seen.</summary>
    public void DropPick() => Pick = ("", "");

    /// <summary>Lets nothing open by itself any more.</summary>
    public void Defer(string reason)
    {
        if (!_isOver)
            Log.Info($"[offers] none opens by itself in this arrival: {reason}");
        _isOver = true;
    }

    /// <summary>What may open by itself, the best first.</summary>
    public List<Candidate> Collect() =>
        !MayOpen ? []
        : offers.Steps.FindIntroduction(needsPick: true) is { } steps ? [steps]
        : [.. CollectPackages().Select(Candidate.ForPackage)];

    public List<string> CollectPackages() => MayOpen && CanOpen(Pick.Package) ? [Pick.Package] : [];

    public bool CanPresent(Candidate candidate) =>
        MayOpen
        && (
            candidate.Presentation == LimitedPackageCampService.AutoPopupPresentation.StepUpBundle
                ? offers.Steps.FindIntroduction(needsPick: true) is not null
                : CanOpen(candidate.PackageId)
        );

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
        _isOver = true;
        double? waited = Game.Current.Clock.RealTime - _preparedAt;
        _preparedAt = null;
        return waited;
    }

    public static bool IsManual(string source) => source.Equals(Manual, StringComparison.OrdinalIgnoreCase);

    bool CanOpen(string package) =>
        LimitedPackagePopupUI.CanDisplayPackageId(package)
        && !SilencedOffers.Has(package)
        && offers.Book.IsAvailable(package);
}
