using Engine;
using OutGame.Backend;

/// <summary>
/// The coins that the border gives besides its fights. They are shown at once, and taken back when the server says no.
/// </summary>
sealed class RaidBonuses(BorderBlockadeService raid)
{
    /// <summary>Whether a bonus can be taken, which a dot tells.</summary>
    public static bool AreWaiting(BorderBlockadeSeasonStatus season) =>
        season.dailyBonusClaimable || season.participationBonusClaimable;

    public Task<BorderBlockadeClaimDailyBonusResponse?> ClaimDaily(string eventId, CancellationToken ct) =>
        Claim<BorderBlockadeClaimDailyBonusRequest, BorderBlockadeClaimDailyBonusResponse>(
            eventId,
            "daily",
            static season => season.dailyBonusClaimable ? season.dailyBonusAmount : 0,
            BackendClients.BorderBlockade.ClaimDailyBonusAsync,
            static (season, isLeft) => season.dailyBonusClaimable = isLeft,
            static (season, answer) => season.dailyBonusClaimable = answer.dailyBonusClaimable,
            ct
        );

    public Task<BorderBlockadeClaimParticipationBonusResponse?> ClaimParticipation(
        string eventId,
        CancellationToken ct
    ) =>
        Claim<BorderBlockadeClaimParticipationBonusRequest, BorderBlockadeClaimParticipationBonusResponse>(
            eventId,
            "participation",
            static season => season.participationBonusClaimable ? season.participationBonusAmount : 0,
            BackendClients.BorderBlockade.ClaimParticipationBonusAsync,
            static (season, isLeft) =>
            {
                season.participationBonusClaimable = isLeft;
                season.participationBonusClaimed = !isLeft;
            },
            static (season, answer) =>
            {
                season.participationBonusClaimable = answer.participationBonusClaimable;
                season.participationBonusClaimed = answer.participationBonusClaimed;
            },
            ct
        );

    /// <param name="amountOf">What is shown until the server has answered; 0 for nothing.</param>
    /// <param name="mark">Writes into a season whether the bonus can still be taken.</param>
    async Task<TAnswer?> Claim<TAsked, TAnswer>(
        string eventId,
        string what,
        Func<BorderBlockadeSeasonStatus, int> amountOf,
        Func<TAsked, CancellationToken, Task<TAnswer>> ask,
        Action<BorderBlockadeSeasonStatus, bool> mark,
        Action<BorderBlockadeSeasonStatus, TAnswer> confirm,
        CancellationToken ct
    )
        where TAsked : BorderBlockadeBonusRequest, new()
        where TAnswer : BorderBlockadeBonusResponse
    {
        if (string.IsNullOrWhiteSpace(eventId))
            return null;
        BorderBlockadeSeasonStatus? known = raid.FindSeason(eventId);
        int amount = known is null ? 0 : amountOf(known);
        BorderBlockadeSeasonStatus? shown = amount > 0 ? known : null;
        long coins = raid.Coins.Generation;
        if (shown is not null)
        {
            shown.rewardBalance = Math.Max(0, shown.rewardBalance) + amount;
            mark(shown, false);
        }
        TAnswer? answer = null;
        try
        {
            // The key has the server's day. A device with a wrong clock would otherwise repeat yesterday's claim.
            string day = DailyResetPolicy.DayKey().Replace("-", "", StringComparison.Ordinal);
            answer = await ask(
                new()
                {
                    eventId = eventId,
                    idempotencyKey = $"bb:{what}:{eventId}:{day}",
                    appVersion = Application.Version,
                },
                ct
            );
        }
        finally
        {
            if (answer is not { ok: true } && shown is not null)
            {
                mark(shown, true);
                // A newer number of the server is right already.
                if (coins == raid.Coins.Generation)
                    shown.rewardBalance = Math.Max(0, shown.rewardBalance - amount);
            }
        }
        if (answer is not { ok: true })
            return answer;
        raid.Coins.TakeOver(answer.rewardItemId, answer.currencyAccountId, answer.rewardBalance);
        if (raid.FindSeason(eventId) is { } season)
            confirm(season, answer);
        RaidGuest.Show(raid.PeekCachedOverview(allowStale: true));
        return answer;
    }
}
