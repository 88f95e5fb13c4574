namespace Server;

/// <summary>Receives the results of raid fights. A lost fight is paid too, by the damage that was done.</summary>
static class RaidResults
{
    const string Refused = "INVALID_ARGUMENT",
        NotYet = "TOO_EARLY";

    /// <summary>Allows for the game's rounding of health.</summary>
    const double Rounding = 1.001;

    /// <summary>Allows for differences between the clocks of the game and the server.</summary>
    const int ClockMs = 2000;

    [Function("gameBorderBlockadeSubmitRun", Again = nameof(TellAgain))]
    static BorderBlockadeSubmitRunResponse Submit(Account account, BorderBlockadeSubmitRunRequest asked)
    {
        RaidSeason? season = RaidSeason.Now(account);
        RaidStanding own = RaidStanding.Of(account, season);
        RaidAttempt attempt = own.Find(asked.attemptId)
            ?? throw new RefusedException("NOT_FOUND", "Nobody has paid for this fight.");
        if (attempt.isSettled)
            throw new RefusedException("ALREADY_EXISTS", "This fight has its result.");
        long health = account
            .Content.All<RaidConfig>()
            .First(config => config.configId == attempt.configId)
            .HealthAt(attempt.difficulty);
        Check(account, asked, attempt, health);
        attempt.isSettled = true;
        RaidRules rules = account.Content.Get<RaidRules>(RaidRules.ResourceName);
        double part = asked.result == RaidEnds.Won ? 1 : Math.Min(1, (double)asked.score.damageDealt / health);
        int earned = (int)Math.Ceiling(rules.CoinsAt(attempt.difficulty) * part),
            awarded = Pay(account, own, rules, attempt, earned);
        Board board = account.Board(attempt.contentId);
        bool isBest = false;
        // A fight that is reported after its season has ended is paid, but unlocks nothing and isn't ranked.
        if (season?.EventId == attempt.eventId)
        {
            own.hasFought = true;
            if (asked.result == RaidEnds.Won)
                own.highestCleared = Math.Max(own.highestCleared, (int)attempt.difficulty);
            isBest = TryRank(account, board, asked.score);
        }
        return TellAgain(
            account,
            new()
            {
                eventId = attempt.eventId,
                attemptId = attempt.id,
                difficulty = $"{attempt.difficulty}",
                result = asked.result,
                rewardItemId = $"{rules.coin:D}",
                awardedCoin = awarded,
                clampedCoin = earned - awarded,
                dailyDropCap = rules.coinsADay,
                leaderboardUpdated = isBest,
                leaderboardNewBest = isBest,
                leaderboardBestScore = isBest ? asked.score.finalScore : board.Mine?.First ?? 0,
            }
        );
    }

    /// <summary>Pays the coins for a fight by the day on which it began.</summary>
    /// <returns>How many coins were paid.</returns>
    static int Pay(Account account, RaidStanding own, RaidRules rules, RaidAttempt attempt, int earned)
    {
        int awarded = PastDays.Pay(account, attempt.begunAt, earned, (ms, left) =>
        {
            ref int coins = ref own.CoinsOn(account, GameDays.KeyAt(ms));
            int paid = Math.Clamp(rules.coinsADay - coins, 0, left);
            coins += paid;
            return paid;
        });
        if (awarded > 0)
            Rewards.Give(account, new() { item = rules.coin, count = awarded });
        return awarded;
    }

    /// <returns>False if the player has no score, or already has a better one.</returns>
    static bool TryRank(Account account, Board board, BorderBlockadeScoreSubmission score)
    {
        if (!IsBest(score, board.Mine))
            return false;
        board.Put(
            score.finalScore,
            -score.clearTimeMilliseconds,
            ShownPlayer.Of(account, new Points(score.finalScore).Text).Text
        );
        return true;
    }

    /// <summary>If the scores are equal, the faster fight is better.</summary>
    static bool IsBest(BorderBlockadeScoreSubmission score, Score? before)
    {
        if (before is null)
            return score.finalScore > 0;
        return score.finalScore == before.First
            ? -score.clearTimeMilliseconds > before.Second
            : score.finalScore > before.First;
    }

    /// <summary>Fills in the current state, also for a repeated answer.</summary>
    static BorderBlockadeSubmitRunResponse TellAgain(Account account, BorderBlockadeSubmitRunResponse answer)
    {
        RaidStanding own = RaidStanding.Of(account, RaidSeason.Now(account));
        answer.rewardBalance = Raids.BalanceOf(account, answer.rewardItemId);
        answer.dailyDropCount = own.coins;
        bool isNow = own.eventId == answer.eventId;
        answer.highestDifficultyCleared =
            isNow && own.highestCleared > 0 ? $"{(BorderBlockadeDifficulty)own.highestCleared}" : "";
        answer.participationBonusClaimable = isNow && own.CanTakeParticipationBonus;
        return answer;
    }

    /// <summary>Refuses results that an unmodified game can't send.</summary>
    static void Check(Account account, BorderBlockadeSubmitRunRequest asked, RaidAttempt attempt, long health)
    {
        BorderBlockadeScoreSubmission score = asked.score;
        BorderBlockadeCombatLog log = asked.combatLog;
        bool isWon = asked.result == RaidEnds.Won;
        if (!RaidEnds.IsKnown(asked.result))
            Refuse("A fight can't end like this.");
        double leastDamage = isWon ? health / Rounding : 0;
        if (score.damageDealt < leastDamage || score.damageDealt > health * Rounding)
            Refuse("That isn't the health of this boss.");
        // A quick victory can be worth up to twice the damage.
        long highestScore = isWon ? 2 * score.damageDealt : score.damageDealt;
        if (score.finalScore < 0 || score.finalScore > highestScore)
            Refuse("No fight has such a high score.");
        if (score.clearTimeMilliseconds < 0)
            Refuse("No fight ends before it begins.");
        if (!log.party.Select(static hero => (PlayerType)hero.characterType).SequenceEqual(attempt.party))
            Refuse("Other heroes were chosen for this fight.");
        if (
            !account.IsDeveloper
            && !log.party.TrueForAll(hero => Heroes.HasLook(account, (PlayerType)hero.characterType, hero.skinIndex))
        )
            Refuse("The player doesn't own this skin.");
        long fought = Math.Max(log.wallElapsedMilliseconds, log.activeUnscaledMilliseconds + log.switchingMilliseconds);
        // The clock may have been set back before the server was started again, so the game repeats this until it can
        // be true.
        if (fought - ClockMs > account.LongestSince(attempt.begunAt, attempt.begunOn))
            throw new RefusedException(NotYet, "The fight can't have lasted this long.");

        static void Refuse(string why) => throw new RefusedException(Refused, why);
    }
}
