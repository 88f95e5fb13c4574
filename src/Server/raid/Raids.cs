/*
 * Answers the player's requests about the current raid: its state, the start of a fight, the daily
 * and participation bonuses, and the prize list. The season comes from RaidSeason.Now, directly or
 * through Find, which also demands that the event id in the request matches. RaidStanding holds
 * what the player has done, Purse the keys and Inventory the coins. Whatever can refuse a request
 * is checked before anything is paid or granted, and most refusals are answers with an error, not
 * exceptions. Balances and flags in an answer are read after the change, so that they show the new
 * state.
 */
namespace Server;

/// <summary>
/// Shows the current raid season, starts its fights, and gives its bonuses. <see cref="RaidResults"/> receives the
/// results.
/// </summary>
static class Raids
{
    /// <summary>
    /// Shared by both bonus claims. A claim for another season gets RaidRefusals.NoSeason instead.
    /// </summary>
    const string NotClaimable = "ERR_LIMIT_REACHED";
    /// <summary>
    /// Counted in characters and inclusive: an id of 120 passes, one of 121 doesn't.
    /// </summary>
    const int LongestId = 120;

    /// <param name="coin">The item number of the coin, as the game sends it.</param>
    public static int BalanceOf(Account account, string coin) => Inventory.Of(account).items.GetValueOrDefault(coin);

    [Function("gameBorderBlockadeGetActiveEvents")]
    static BorderBlockadeGetActiveEventsResponse Get(Account account, BorderBlockadeGetActiveEventsRequest asked)
    {
        var answer = new BorderBlockadeGetActiveEventsResponse
        {
            ok = true,
            generatedAtUtcMs = account.NowMs,
            serverNowUtcMs = account.NowMs,
            dimensionKey = Purse.Of(account)[Purse.DimensionKey],
        };
        // Having no season is not an error: the answer stays ok, with the time and the keys but no
        // season added.
        if (RaidSeason.Now(account) is not { } season)
            return answer;
        RaidStanding own = RaidStanding.Of(account, season);
        answer.catalogCandidateCount = 1;
        answer.seasonNumber = season.Number;
        answer.currentContentSeasonId = season.ContentId;
        answer.rankingBoardId = season.ContentId;
        answer.rankingAvailable = true;
        // Empty, not null, if no season came before.
        answer.latestCompletedContentSeasonId = season.Before(account)?.ContentId ?? "";
        // The one entry matches the candidate count of 1 above. Its bonus flags only inform the
        // device; the claim methods check the standing again.
        answer.seasons.Add(
            new()
            {
                eventId = season.EventId,
                displayName = season.Config.presentation.bossName,
                clientConfigId = season.Config.configId,
                rewardItemId = season.Coin,
                endsAtUtcMs = season.EndsAtMs,
                dailyDropCount = own.coins,
                dailyDropCap = season.Rules.coinsADay,
                dailyBonusAmount = season.Rules.dailyBonus,
                dailyBonusClaimable = own.bonusDay != account.Day,
                participationBonusAmount = season.Rules.participationBonus,
                participationBonusClaimable = own.CanTakeParticipationBonus,
                participationBonusClaimed = own.hasParticipationBonus,
                rewardBalance = BalanceOf(account, season.Coin),
                highestDifficultyCleared = own.highestCleared,
                nextEnterableDifficulty = own.HighestOpen(season),
            }
        );
        return answer;
    }

    /// <summary>
    /// Starts a fight for a key. If one was paid but not fought, because the game was closed or the answer was lost, it
    /// can be started again without a second key, even with other heroes.
    /// </summary>
    [Function("gameBorderBlockadeBeginRun", KnowsRepeats = true)]
    static BorderBlockadeBeginRunResponse Begin(Account account, BorderBlockadeBeginRunRequest asked)
    {
        // This throws, while the checks below return a refusal. The id is what a paid attempt is
        // found by later, so it is checked before Find and Open use it.
        if (asked.attemptId.Length is 0 or > LongestId)
            throw new RefusedException("INVALID_ARGUMENT", "A fight needs its name.");
        // Needed before the first refusal, since Refuse reads the balance from it.
        Purse purse = Purse.Of(account);
        if (!ModeProgress.IsOpen(account, GameModeType.BorderBlockade))
            return Refuse(RaidRefusals.StageLocked);
        if (RaidSeason.Now(account) is not { } season || season.EventId != asked.eventId)
            return Refuse(RaidRefusals.NoSeason);
        RaidStanding own = RaidStanding.Of(account, season);
        // The limit is inclusive: if it is 3, the difficulty with the value 3 passes and 4 is
        // refused. A name that matches no difficulty gets the same refusal as a locked one.
        int highest = account.IsDeveloper ? season.Config.difficulties.Count : own.HighestOpen(season);
        if (
            Requests.Named<BorderBlockadeDifficulty>(asked.difficulty) is not { } difficulty
            || (int)difficulty > highest
        )
            return Refuse(RaidRefusals.DifficultyLocked);
        // The cast checks nothing, so CanFight has to accept the party before it is used.
        List<PlayerType> party = [.. asked.party.Select(static hero => (PlayerType)hero)];
        if (!CanFight(account, party))
            return Refuse(RaidRefusals.NoParty);
        // Looked up before paying: an attempt that is known but not settled skips TryPay, so
        // sending the same id twice costs the price once. A settled one is refused before any key
        // is taken.
        RaidAttempt? known = own.Find(asked.attemptId);
        if (known is { isSettled: true })
            return Refuse(RaidRefusals.AlreadyFought);
        if (known is null && !TryPay(account))
            return Refuse(RaidRefusals.NoKey);
        // Opened only after the payment. Otherwise a refusal for missing keys would leave an
        // attempt behind that the next request could start for free.
        RaidAttempt attempt = known ?? own.Open(new() { id = asked.attemptId });
        // Runs for a known attempt too, with the difficulty and party of this request.
        attempt.Begin(season, difficulty, party, account);
        return new()
        {
            ok = true,
            eventId = season.EventId,
            attemptId = attempt.id,
            difficulty = $"{difficulty}",
            dimensionKey = purse[Purse.DimensionKey],
            idempotent = known is not null,
        };

        // Repeats the request's own values, since the season or difficulty may not have been
        // found. No refusal follows a payment, so the balance is the one from before the request.
        BorderBlockadeBeginRunResponse Refuse(string error) =>
            new()
            {
                error = error,
                eventId = asked.eventId,
                attemptId = asked.attemptId,
                difficulty = asked.difficulty,
                dimensionKey = purse[Purse.DimensionKey],
            };
    }

    /// <summary>
    /// A party needs at least one hero and no hero twice: two equal heroes leave one distinct out
    /// of two and fail. Developers are spared only the check that the heroes are won.
    /// </summary>
    static bool CanFight(Account account, List<PlayerType> party) =>
        party.Count is > 0 and <= RaidRules.PartySize
        && party.Distinct().Count() == party.Count
        && party.TrueForAll(hero => account.IsDeveloper || Heroes.IsWon(account, hero));

    /// <summary>
    /// Takes the whole price or nothing. Having exactly the price is enough: with 2 keys and a
    /// price of 2, none are left. An economy without an entry for this mode makes First throw.
    /// </summary>
    static bool TryPay(Account account)
    {
        int price = account.Economy.modeEntries.First(static entry => entry.mode == GameModeType.BorderBlockade).keys;
        Purse purse = Purse.Of(account);
        if (purse[Purse.DimensionKey] < price)
            return false;
        purse.Add(Purse.DimensionKey, -price);
        return true;
    }

    [Function("gameBorderBlockadeClaimDailyBonus", Again = nameof(TellDailyAgain))]
    static BorderBlockadeClaimDailyBonusResponse ClaimDaily(Account account, BorderBlockadeClaimDailyBonusRequest asked)
    {
        if (Find(account, asked.eventId) is not { } season)
            return new() { error = RaidRefusals.NoSeason, eventId = asked.eventId };
        RaidStanding own = RaidStanding.Of(account, season);
        var answer = new BorderBlockadeClaimDailyBonusResponse { eventId = season.EventId, rewardItemId = season.Coin };
        // The day comes from the time that ClaimedAt gives for the request's key, not from
        // account.Day, so the two can differ around a change of day.
        if (!own.TryTakeBonus(account, GameDays.KeyAt(account.ClaimedAt(asked.idempotencyKey))))
            answer.error = NotClaimable;
        else
        {
            answer.ok = true;
            answer.grantedAmount = Pay(account, season, season.Rules.dailyBonus);
        }
        return TellDailyAgain(account, answer);
    }

    /// <summary>
    /// Fills in what depends on the present state, so it has to run after Pay. It needs
    /// rewardItemId to be set already, and reads the stored standing directly because it has no
    /// season at hand.
    /// </summary>
    static BorderBlockadeClaimDailyBonusResponse TellDailyAgain(
        Account account,
        BorderBlockadeClaimDailyBonusResponse answer
    )
    {
        answer.rewardBalance = BalanceOf(account, answer.rewardItemId);
        answer.dailyBonusClaimable = account.Get<RaidStanding>().bonusDay != account.Day;
        return answer;
    }

    [Function("gameBorderBlockadeClaimParticipationBonus", Again = nameof(TellParticipationAgain))]
    static BorderBlockadeClaimParticipationBonusResponse ClaimParticipation(
        Account account,
        BorderBlockadeClaimParticipationBonusRequest asked
    )
    {
        if (Find(account, asked.eventId) is not { } season)
            return new() { error = RaidRefusals.NoSeason, eventId = asked.eventId };
        RaidStanding own = RaidStanding.Of(account, season);
        var answer = new BorderBlockadeClaimParticipationBonusResponse
        {
            eventId = season.EventId,
            rewardItemId = season.Coin,
        };
        if (!own.CanTakeParticipationBonus)
            answer.error = NotClaimable;
        else
        {
            // The flag that blocks a second claim. It must be set before the answer is completed,
            // because TellParticipationAgain reads it back.
            own.hasParticipationBonus = true;
            answer.ok = true;
            answer.grantedAmount = Pay(account, season, season.Rules.participationBonus);
        }
        return TellParticipationAgain(account, answer);
    }

    static BorderBlockadeClaimParticipationBonusResponse TellParticipationAgain(
        Account account,
        BorderBlockadeClaimParticipationBonusResponse answer
    )
    {
        RaidStanding own = account.Get<RaidStanding>();
        answer.rewardBalance = BalanceOf(account, answer.rewardItemId);
        answer.participationBonusClaimed = own.hasParticipationBonus;
        answer.participationBonusClaimable = own.CanTakeParticipationBonus;
        return answer;
    }

    /// <summary>Tells the rewards for the best players of a season.</summary>
    [Function("borderBlockadeFrameRewardConfigGet")]
    static BorderBlockadeFrameRewardConfigResponse GetPrizes(
        Account account,
        BorderBlockadeFrameRewardConfigRequest asked
    )
    {
        // For a season that Find doesn't know, the answer is still ok but not marked as
        // configured.
        var answer = new BorderBlockadeFrameRewardConfigResponse { ok = true, eventId = asked.eventId };
        if (Find(account, asked.eventId) is not { } season)
            return answer;
        answer.configured = true;
        answer.contentSeasonId = season.ContentId;
        answer.rewardPolicyVersion = 1;
        // Each tier's rewards are split into frames and items. A reward with both a frame id and
        // an item appears in both lists, and one with neither in none. The item id is the enum's
        // number as text, so the value 7 becomes "7".
        answer.tiers =
        [
            .. season.Config.presentation.rankingRewards.Select(static tier => new BorderBlockadeFrameRewardTier
            {
                tier = tier.tier,
                frameIds =
                [
                    .. tier
                        .rewards.Where(static prize => prize.profileFrameId.Length > 0)
                        .Select(static prize => prize.profileFrameId),
                ],
                items =
                [
                    .. tier
                        .rewards.Where(static prize => prize.item is not null)
                        .Select(static prize => new BorderBlockadeFrameRewardItem
                        {
                            type = "item",
                            id = $"{prize.item:D}",
                            count = prize.amount,
                        }),
                ],
            }),
        ];
        return answer;
    }

    /// <summary>
    /// Returns the amount so that the caller can report exactly what was given. It checks nothing:
    /// the caller must first make sure that the bonus is due.
    /// </summary>
    static int Pay(Account account, RaidSeason season, int coins)
    {
        Rewards.Give(account, new() { item = season.Rules.coin, count = coins });
        return coins;
    }

    /// <summary>
    /// Only the current season can match. The id of any other gives null, so its bonuses can't be
    /// claimed and its prizes aren't told.
    /// </summary>
    static RaidSeason? Find(Account account, string eventId) =>
        RaidSeason.Now(account) is { } season && season.EventId == eventId ? season : null;
}
