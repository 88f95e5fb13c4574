using Engine;
using OutGame.Backend;

/// <summary>
/// The coins that the border gives besides those for fights: one bonus each day, and one for having fought. They are
/// shown at once, and taken back if the server doesn't grant them.
/// </summary>
sealed class RaidBonuses(BorderBlockadeService raid)
{
    /// <summary>Whether a bonus can be taken. Screens show a dot then.</summary>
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

    /// <param name="what">Names the bonus in the key of the request.</param>
    /// <param name="amountOf">How many coins the season gives, as far as is known; 0 if it can't be taken.</param>
    /// <param name="ask">Sends the request.</param>
    /// <param name="mark">Writes into a season whether the bonus can still be taken.</param>
    /// <param name="confirm">Writes the server's answer into a season.</param>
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
        BorderBlockadeSeasonStatus? shown = raid.FindSeason(eventId);
        int amount = shown is null ? 0 : amountOf(shown);
        long coins = raid.Coins.Generation;
        ShowAhead();
        TAnswer answer;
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
        catch
        {
            TakeBack();
            throw;
        }
        if (!answer.ok)
        {
            TakeBack();
            return answer;
        }
        raid.Coins.TakeOver(answer.rewardItemId, answer.currencyAccountId, answer.rewardBalance);
        if (raid.FindSeason(eventId) is { } season)
            confirm(season, answer);
        RaidGuest.Show(raid.PeekCachedOverview(allowStale: true));
        return answer;

        void ShowAhead()
        {
            if (shown is null || amount <= 0)
                return;
            shown.rewardBalance = Math.Max(0, shown.rewardBalance) + amount;
            mark(shown, false);
        }

        void TakeBack()
        {
            if (shown is null || amount <= 0)
                return;
            mark(shown, true);
            // If the server has told a newer number meanwhile, these coins aren't in it.
            if (coins == raid.Coins.Generation)
                shown.rewardBalance = Math.Max(0, shown.rewardBalance - amount);
        }
    }
}
