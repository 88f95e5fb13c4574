using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The coins that the border gives besides those for fights: one bonus each day, and one for having fought.
/// </summary>
sealed class RaidBonuses(BorderBlockadeService raid)
{
    /// <summary>Whose claims, by their keys, had no answer. The server may have paid them.</summary>
    readonly HashSet<(string Uid, string Key)> _unheard = [];

    /// <summary>Whether a bonus can be taken. Screens show a dot then.</summary>
    public static bool AreWaiting(BorderBlockadeSeasonStatus season) =>
        DailyOf(season).IsReady || ParticipationOf(season).IsReady;

    public static RaidBonus DailyOf(BorderBlockadeSeasonStatus season) =>
        new(season.dailyBonusAmount, season.dailyBonusClaimable, IsTaken: !season.dailyBonusClaimable);

    public static RaidBonus ParticipationOf(BorderBlockadeSeasonStatus season) =>
        new(
            season.participationBonusAmount,
            season is { participationBonusClaimable: true, participationBonusClaimed: false },
            season.participationBonusClaimed
        );

    public Task<ServerAnswer<BorderBlockadeClaimDailyBonusResponse>> ClaimDaily(string eventId, CancellationToken ct) =>
        Claim<BorderBlockadeClaimDailyBonusRequest, BorderBlockadeClaimDailyBonusResponse>(
            eventId,
            "daily",
            BackendClients.BorderBlockade.ClaimDailyBonusAsync,
            static (season, answer) => season.dailyBonusClaimable = answer.dailyBonusClaimable,
            ct
        );

    public Task<ServerAnswer<BorderBlockadeClaimParticipationBonusResponse>> ClaimParticipation(
        string eventId,
        CancellationToken ct
    ) =>
        Claim<BorderBlockadeClaimParticipationBonusRequest, BorderBlockadeClaimParticipationBonusResponse>(
            eventId,
            "participation",
            BackendClients.BorderBlockade.ClaimParticipationBonusAsync,
            static (season, answer) =>
            {
                season.participationBonusClaimable = answer.participationBonusClaimable;
                season.participationBonusClaimed = answer.participationBonusClaimed;
            },
            ct
        );

    /// <param name="what">Names the bonus in the key of the request.</param>
    /// <param name="ask">
    /// Sends the request. It can't wait in the queue: tomorrow it would take that day's bonus.
    /// </param>
    /// <param name="mark">Writes into a season whether the bonus can still be taken.</param>
    async Task<ServerAnswer<TAnswer>> Claim<TAsked, TAnswer>(
        string eventId,
        string what,
        Func<TAsked, CancellationToken, Task<TAnswer>> ask,
        Action<BorderBlockadeSeasonStatus, TAnswer> mark,
        CancellationToken ct
    )
        where TAsked : BorderBlockadeBonusRequest, new()
        where TAnswer : BorderBlockadeBonusResponse
    {
        // The key has the server's day. A device with a wrong clock would otherwise repeat yesterday's claim.
        string day = DailyResetPolicy.DayKey().Replace("-", "", StringComparison.Ordinal);
        var request = new TAsked
        {
            eventId = eventId,
            idempotencyKey = $"bb:{what}:{eventId}:{day}",
            appVersion = Application.Version,
        };
        (string, string) claim = (AuthRuntimeContext.Uid, request.idempotencyKey);
        bool wasSent = false;
        ServerAnswer<TAnswer> told = await RewardClaim.WhenPaid(() =>
        {
            wasSent = !_unheard.Add(claim);
            return ask(request, ct);
        });
        if (!told.IsUnanswered)
            _unheard.Remove(claim);
        if (told.Granted is not { } answer)
            return told;
        // All devices send the same key, so another one was quicker, and the server repeats what it has told that one.
        if (answer.idempotent && !wasSent)
            answer.grantedAmount = 0;
        RaidCoins.Take(answer.rewardItemId, answer.currencyAccountId, answer.rewardBalance, told.Asked);
        raid.Overview.Change(eventId, season =>
        {
            season.rewardBalance = answer.rewardBalance;
            mark(season, answer);
        });
        return told;
    }
}

/// <summary>One that is neither ready nor taken has to be earned first.</summary>
readonly record struct RaidBonus(int Amount, bool IsReady, bool IsTaken);
