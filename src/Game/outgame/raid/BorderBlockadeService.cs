using Engine;
using OutGame.Auth;

/// <summary>The border: its season, the coins that it pays, and the fight that is being prepared or played.</summary>
public sealed partial class BorderBlockadeService
{
    BorderBlockadeSeasonStatus? _localTestingSeason;
    BorderBlockadeSeasonRegistry? _registry;

    public BorderBlockadeService()
    {
        Coins = new(this);
        Overview = new(this);
        Runs = new(this);
        Bonuses = new(this);
        ReleaseChannelContext.OnChannelChanged += ChannelChanged;
        Game.Current.Application.Resumed += RefreshOverviewOnResumeIfStale;
        Game.Of<Texts>().Changed += () => RaidGuest.Show(PeekCachedOverview(allowStale: true));
    }

    public static BorderBlockadeService Instance => Game.Own<BorderBlockadeService>();

    /// <summary>Told after each accepted answer, and when a fight was counted.</summary>
    public event Action<BorderBlockadeGetActiveEventsResponse>? OverviewChanged;

    internal RaidOverview Overview { get; }
    internal RaidCoins Coins { get; }
    internal RaidRuns Runs { get; }
    internal RaidBonuses Bonuses { get; }
    internal BorderBlockadeSeasonRegistry Registry => _registry ??= BorderBlockadeSeasonRegistry.Load();

    /// <summary>The fight that is being prepared or played.</summary>
    public PendingRunContext? PendingRun { get; set; }

    /// <summary>How often a run that began has emptied the hero's bag.</summary>
    internal static long Stacks => Game.Find<StacksCleared>()?.Times ?? 0;

    /// <summary>Counts that a run which begins has emptied the hero's bag.</summary>
    public static void NotifyRuntimeItemStacksCleared() => Game.Own<StacksCleared>().Times++;

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache()
    {
        if (Game.Find<StacksCleared>() is { } stacks)
            stacks.Times = 0;
        if (Game.Find<BorderBlockadeService>() is not { } service)
            return;
        service.Overview.Forget();
        service.Coins.Forget();
        service.ClearPendingRun();
        RaidGuest.Show(null);
    }

    /// <summary>Replaces the seasons of the content.</summary>
    public void SetRegistry(BorderBlockadeSeasonRegistry registry) => _registry = registry;

    // The season.

    /// <summary>
    /// Reads the seasons. An answer serves for a minute, and no longer than its season; callers who don't force a new
    /// one share one question.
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

    /// <summary>Asks for the season before somebody wants to see it.</summary>
    public void WarmupOverview() =>
        Overview.Get(forceRefresh: false, CancellationToken.None).Watch("reading the season of the border");

    public void InvalidateOverview()
    {
        Overview.Invalidate(alsoKnown: true);
        LeaderboardService.Forget(LeaderboardService.CategoryBorderBlockade);
    }

    /// <summary>Lets the next read ask the server anew. Until then the old answer can still be seen.</summary>
    public void ExpireOverviewForRefresh(bool invalidateCurrentInFlight)
    {
        if (invalidateCurrentInFlight || Overview.IsValid)
            Overview.Invalidate(alsoKnown: false);
    }

    /// <summary>Reads the seasons anew, since one has ended.</summary>
    public void RefreshOverviewAfterBoundary()
    {
        ExpireOverviewForRefresh(invalidateCurrentInFlight: false);
        WarmupOverview();
    }

    public void RefreshOverviewOnResumeIfStale()
    {
        if (HasUsableCachedOverview(allowStale: false))
            return;
        Overview.Invalidate(alsoKnown: false);
        WarmupOverview();
    }

    public BorderBlockadeSeasonStatus? FindSeason(string eventId) =>
        string.IsNullOrWhiteSpace(eventId)
            ? null
            : Overview.Peek(allowStale: true)?.seasons.Find(season => season.eventId == eventId)
                ?? (_localTestingSeason?.eventId == eventId ? _localTestingSeason : null);

    public void SetLocalTestingSeason(BorderBlockadeSeasonStatus season) => _localTestingSeason = season;

    public void ClearLocalTestingSeason() => _localTestingSeason = null;

    /// <summary>Now, by the server's clock, since that of the device may be wrong.</summary>
    public double GetEstimatedServerUtcNowMs() => DailyResetPolicy.NowUtcMs;

    public bool IsSeasonEntryClosed(BorderBlockadeSeasonStatus? season) =>
        season is { endsAtUtcMs: > 0 and var end } && GetEstimatedServerUtcNowMs() >= end;

    public static int MaxDifficultyForSeason(BorderBlockadeSeasonStatus season) =>
        BorderBlockadeSeasonConfig.MaxDifficultyOf(season.clientConfigId);

    public string? GetRankingDisplayContentSeasonId(BorderBlockadeGetActiveEventsResponse? overview) =>
        RaidOverview.ShownRanking(overview ?? Overview.Peek(allowStale: true));

    public string? GetRankingResultState() => Overview.Peek(allowStale: true)?.rankingResultState;

    // Coins.

    /// <summary>Takes over a number of coins that is newer than all that the server has said before.</summary>
    /// <param name="currencyAccountId">
    /// A season may keep its coins apart; left out, they lie in the player's bag.
    /// </param>
    public void ApplyConfirmedRewardBalance(
        string rewardItemId,
        int confirmedBalance,
        string? currencyAccountId = null
    ) => Coins.Confirm(rewardItemId, currencyAccountId, confirmedBalance);

    /// <summary>
    /// Takes that bonus. It is counted at once, and taken back when the server refuses or can't be reached, which fails
    /// the task. Null without the name of a season.
    /// </summary>
    public Task<BorderBlockadeClaimDailyBonusResponse?> ClaimDailyBonusAsync(
        string eventId,
        CancellationToken ct = default
    ) => Bonuses.ClaimDaily(eventId, ct);

    /// <inheritdoc cref="ClaimDailyBonusAsync"/>
    public Task<BorderBlockadeClaimParticipationBonusResponse?> ClaimParticipationBonusAsync(
        string eventId,
        CancellationToken ct = default
    ) => Bonuses.ClaimParticipation(eventId, ct);

    internal void TellOverview()
    {
        if (Overview.Peek(allowStale: true) is not { } overview)
            return;
        RaidGuest.Show(overview);
        OverviewChanged.Tell(overview, "BorderBlockade");
    }

    /// <summary>Reads the seasons anew: another channel may have another one, whose door stands in the camp.</summary>
    void ChannelChanged()
    {
        InvalidateOverview();
        if (ReleaseChannelContext.IsResolved)
            WarmupOverview();
    }

    sealed class StacksCleared
    {
        public long Times;
    }
}
