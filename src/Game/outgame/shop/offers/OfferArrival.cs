using Engine;
using OutGame.Backend;
using Candidate = OutGame.IAP.LimitedPackageCampService.AutoPopupCandidate;

namespace OutGame.IAP;

/// <summary>
/// One arrival in the camp: whether the server has said what is offered now, which offer opens by itself, and the
/// beginning of each that the player has seen. Each arrival is a new object, so that a late answer to an earlier one
/// changes nothing.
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

    bool IsNow => this == offers.Now;
    bool MayOpen => !_isOver && !IsAsking && offers.Book.IsShown;

    /// <summary>
    /// Waits for an answer that this arrival has asked for. The caller is cancelled if it comes too late, or it would
    /// change what is offered at the next arrival, or to another account.
    /// </summary>
    /// <exception cref="OperationCanceledException">There was another arrival meanwhile.</exception>
    public async Task<T> Await<T>(Task<T> answer)
    {
        await Await((Task)answer);
        return await answer;
    }

    /// <inheritdoc cref="Await{T}"/>
    public async Task Await(Task answer)
    {
        await answer;
        if (!IsNow)
            throw new OperationCanceledException("The player has arrived anew.");
    }

    /// <summary>Whether the player can be shown a package that he hasn't asked for.</summary>
    public bool CanOpen(string package) =>
        LimitedPackagePopupUI.CanDisplayPackageId(package)
        && !SilencedOffers.Has(package)
        && offers.Book.IsAvailable(package);

    public void Take(string package, string source)
    {
        IsAnswered = true;
        Pick = (package, source);
    }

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

    public bool CanPresent(Candidate candidate) => MayOpen && candidate.MayOpen(offers);

    /// <param name="package">The id of a package, or the key of a bundle.</param>
    public void Prepare(string package)
    {
        _next = (package, package == Pick.Package && Pick.Source.Length > 0 ? Pick.Source : First);
        _preparedAt = Game.Current.Clock.RealTime;
    }

    /// <summary>Lets the server begin the time of a package, since the player has seen it.</summary>
    /// <returns>Null when he can buy it now, otherwise the message that says why not.</returns>
    public async Task<string?> Begin(string package, string source)
    {
        if (!offers.Book.IsOpen)
            return StoreMessages.NotForSale;
        ServerAnswer<IapLimitedOfferActivateResponse> answer = await Activate(package, source);
        if (answer.Granted is not { } told)
            return answer.IsOffline ? SystemMessages.Unreachable : StoreMessages.NotForSale;
        int hours = told.UnlimitedTime ? 0 : OfferBook.HoursOf(package);
        if (!Counts(told, hours) || !offers.Book.IsOpen)
            return StoreMessages.NotForSale;
        offers.Book.Begin(package, told);
        BackendClients.Iap.InvalidatePackageCatalogCache();
        offers.Reports.NoteOpening(package, told.OpenSource, told.OpenTrigger);
        DropPick();
        return null;
    }

    /// <summary>
    /// Tells the server that the steps have opened by themselves, which may happen once a day. That is told only once
    /// they are seen, so a late or lost answer takes nothing from the player.
    /// </summary>
    /// <returns>Whether the server knows it now.</returns>
    public async Task<bool> TellSteps()
    {
        if (!offers.IsProgressionPolicy)
            return true;
        if (Pick.Package != LimitedPackageCampService.StepUpBundleKey)
            return false;
        ServerAnswer<IapLimitedOfferActivateResponse> answer = await Activate(Pick.Package, First);
        if (
            answer.Granted is not { UnlimitedTime: true, PackageId: LimitedPackageCampService.StepUpBundleKey } told
            || !Counts(told, hours: 0)
        )
            return false;
        DropPick();
        return true;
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

    Task<ServerAnswer<IapLimitedOfferActivateResponse>> Activate(string package, string source) =>
        BackendClient.Ask(
            BackendClients.Iap.ActivateLimitedPackageOfferAsync(
                new()
                {
                    packageId = package,
                    source = source,
                    campEventId = id,
                },
                CancellationToken.None
            )
        );

    /// <summary>
    /// Whether an answer is in time, and says from when until when. One that comes late doesn't cancel the caller, who
    /// still has to close his counter.
    /// </summary>
    bool Counts(IapLimitedOfferActivateResponse told, int hours) =>
        IsNow && IAPManager.IsValidLimitedPackageActivationAck(told.FirstSeenAt, told.ExpiresAt, hours);

    /// <summary>Forgets the picked offer, since it was seen.</summary>
    void DropPick() => Pick = ("", "");
}
