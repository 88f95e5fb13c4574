using Engine;
using OutGame.Auth;

/// <summary>
/// The raid at the border. The work is done by <see cref="Overview"/> (what the server says of the season),
/// <see cref="Runs"/> (fights and their results) and <see cref="Bonuses"/>.
/// <para>
/// A fight begins on the wall: <see cref="RaidStart"/> pays for it and leaves the camp. <see cref="RaidMode"/> and
/// <see cref="RaidFight"/> play it and write into <see cref="PendingRun"/> what it is worth, and a
/// <see cref="RaidMessage"/> brings that to the server.
/// </para>
/// </summary>
public sealed partial class BorderBlockadeService : IForgetsAccount
{
    BorderBlockadeSeasonStatus? _localTestingSeason;
    BorderBlockadeSeasonRegistry? _registry;

    public BorderBlockadeService()
    {
        Overview = new(this);
        Runs = new(this);
        Bonuses = new(this);
        ReleaseChannelContext.OnChannelChanged += ChannelChanged;
        Game.Current.Application.Resumed += RefreshOverviewOnResumeIfStale;
        Game.Current.Application.Quitting += Runs.Leave;
        Game.Of<Texts>().Changed += () => RaidGuest.Show(PeekCachedOverview(allowStale: true));
    }

    public static BorderBlockadeService Instance => Game.Own<BorderBlockadeService>();

    /// <summary>Raised after each answer about the seasons, and when the server has counted a fight.</summary>
    public event Action<BorderBlockadeGetActiveEventsResponse>? OverviewChanged;

    internal RaidOverview Overview { get; }
    internal RaidRuns Runs { get; }
    internal RaidBonuses Bonuses { get; }
    internal BorderBlockadeSeasonRegistry Registry => _registry ??= BorderBlockadeSeasonRegistry.Load();

    /// <summary>The fight that is being prepared or played.</summary>
    public PendingRunContext? PendingRun { get; set; }

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache()
    {
        if (Game.Find<BorderBlockadeService>() is not { } service)
            return;
        service.Overview.Forget();
        service.ClearPendingRun();
        RaidGuest.Show(null);
    }

    void IForgetsAccount.ForgetAccount() => ClearAccountScopedCache();

    // The season.

    /// <summary>
    /// Reads the seasons. An answer is used for up to a minute, or until its season ends. Callers that don't force a
    /// new one share the same request.
    /// </summary>
    public Task<BorderBlockadeGetActiveEventsResponse?> GetActiveEventsAsync(
        bool forceRefresh,
        CancellationToken ct = default
    ) => Overview.Get(forceRefresh, ct);

    /// <summary>The last answer, without asking the server.</summary>
    public BorderBlockadeGetActiveEventsResponse? PeekCachedOverview(bool allowStale) => Overview.Peek(allowStale);

    /// <summary>The first season that runs, as far as is known.</summary>
    internal BorderBlockadeSeasonStatus? CurrentSeason => Overview.Peek(allowStale: true)?.seasons.FirstOrDefault();

    public bool HasUsableCachedOverview(bool allowStale) => PeekCachedOverview(allowStale) is not null;

    /// <summary>Reads the seasons ahead, so that they are known when the player opens a screen.</summary>
    public void WarmupOverview() =>
        Overview.Get(forceRefresh: false, CancellationToken.None).Watch("reading the season of the border");

    public void InvalidateOverview()
    {
        Overview.Forget();
        LeaderboardService.Forget(LeaderboardService.CategoryBorderBlockade);
    }

    /// <summary>Reads the seasons anew, since one has ended.</summary>
    public void RefreshOverviewAfterBoundary()
    {
        Overview.Expire();
        WarmupOverview();
    }

    public void RefreshOverviewOnResumeIfStale()
    {
        if (!HasUsableCachedOverview(allowStale: false))
            RefreshOverviewAfterBoundary();
    }

    public BorderBlockadeSeasonStatus? FindSeason(string eventId) =>
        string.IsNullOrWhiteSpace(eventId)
            ? null
            : Overview.Peek(allowStale: true)?.seasons.Find(season => season.eventId == eventId)
                ?? (_localTestingSeason?.eventId == eventId ? _localTestingSeason : null);

    /// <summary>Now, by the server's clock, since that of the device may be wrong.</summary>
    public double GetEstimatedServerUtcNowMs() => DailyResetPolicy.NowUtcMs;

    public bool IsSeasonEntryClosed(BorderBlockadeSeasonStatus? season) =>
        season is { endsAtUtcMs: > 0 and var end } && GetEstimatedServerUtcNowMs() >= end;

    public static int MaxDifficultyForSeason(BorderBlockadeSeasonStatus season) =>
        BorderBlockadeSeasonConfig.MaxDifficultyOf(season.clientConfigId);

    public string? GetRankingDisplayContentSeasonId(BorderBlockadeGetActiveEventsResponse? overview) =>
        RaidOverview.ShownRanking(overview ?? Overview.Peek(allowStale: true));

    /// <summary>
    /// Takes the bonus. The task fails if the server can't be reached. Null if the id is empty.
    /// </summary>
    public async Task<BorderBlockadeClaimDailyBonusResponse?> ClaimDailyBonusAsync(
        string eventId,
        CancellationToken ct = default
    ) => string.IsNullOrWhiteSpace(eventId) ? null : (await Bonuses.ClaimDaily(eventId, ct)).OrFail();

    /// <inheritdoc cref="ClaimDailyBonusAsync"/>
    public async Task<BorderBlockadeClaimParticipationBonusResponse?> ClaimParticipationBonusAsync(
        string eventId,
        CancellationToken ct = default
    ) => string.IsNullOrWhiteSpace(eventId) ? null : (await Bonuses.ClaimParticipation(eventId, ct)).OrFail();

    internal void TellOverview()
    {
        if (Overview.Peek(allowStale: true) is not { } overview)
            return;
        RaidGuest.Show(overview);
        OverviewChanged.Tell(overview, "BorderBlockade");
    }

    /// <summary>Reads the seasons anew, since another release channel may have other ones.</summary>
    void ChannelChanged()
    {
        InvalidateOverview();
        if (ReleaseChannelContext.IsResolved)
            WarmupOverview();
    }
}
