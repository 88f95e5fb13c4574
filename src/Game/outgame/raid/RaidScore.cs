/*
 * Turns the end of a fight into a score that stays on the pending run. TryCaptureVictory and
 * TryCaptureDefeat work out the numbers and pass them to Keep, which tries them as a best score,
 * stores them in the run, freezes the combat log and starts preserving the run. A stored score
 * marks the run as settled: a further victory is turned down, and a defeat hands back what is
 * there. ToRequest builds the submission from the same run and reads the stored score instead of
 * working it out again.
 */
using Engine;

/// <summary>
/// Works out the score of a fight: the damage to the boss and, after a victory, a bonus for the time that was left. The
/// result is put on the disk at once, so that it isn't lost if the game is closed.
/// </summary>
static class RaidScore
{
    const int HeroMilliseconds = (int)(BorderBlockadePartyRuntime.HeroCorrosionDurationSeconds * 1000),
        Version = 2,
        ExtendedVersion = 3;

    /// <summary>
    /// The party size is clamped, so an empty party still has the time of one hero, and surplus
    /// heroes add none.
    /// </summary>
    public static int LimitOf(BorderBlockadeService.PendingRunContext run) =>
        HeroMilliseconds * Math.Clamp(run.party.Count, 1, RaidRules.PartySize);

    /// <summary>
    /// Gives false and a null score if the boss has no health, no configured run is pending or the
    /// run already has a score. Unlike TryCaptureDefeat, it doesn't return a score that was kept
    /// earlier.
    /// </summary>
    public static bool TryCaptureVictory(
        BorderBlockadeService raid,
        long bossMaxHp,
        float secondsLeft,
        out BorderBlockadeService.ScoreResult? score
    )
    {
        score = null;
        if (bossMaxHp < 1 || raid.PendingRun is not { config: not null, scoreResult: null } run)
            return false;
        raid.RecordPendingRunBossDamage(bossMaxHp, bossMaxHp);
        // Rounded to whole milliseconds and held between 0 and the limit, so that neither the
        // bonus nor the clear time can turn negative. With a limit of 180000, 12.3456 seconds left
        // become 12346, and the clear time is 167654.
        int limit = LimitOf(run),
            left = (int)Math.Clamp(MathF.Round(secondsLeft * 1000), 0, limit);
        // A victory in the very last moment brings no bonus.
        long final = BorderBlockadeBossHealth.Score(bossMaxHp, left, limit);
        score = Keep(
            raid,
            run,
            new()
            {
                damage = bossMaxHp,
                timeLimitMilliseconds = limit,
                clearTimeMilliseconds = limit - left,
                timeBonus = final - bossMaxHp,
                finalScore = final,
            },
            cleared: true
        );
        return true;
    }

    public static bool TryCaptureDefeat(BorderBlockadeService raid, out BorderBlockadeService.ScoreResult? score)
    {
        // A score kept earlier, even that of a victory, is returned unchanged, so a repeated call
        // records and preserves nothing anew.
        score = raid.PendingRun?.scoreResult;
        if (score is not null)
            return true;
        if (raid.PendingRun is not { config: not null } run)
            return false;
        // A defeat counts as having used the whole limit and gets no time bonus, so the final
        // score is the bare damage.
        score = Keep(
            raid,
            run,
            new()
            {
                damage = run.bossDamageDealt,
                timeLimitMilliseconds = LimitOf(run),
                clearTimeMilliseconds = LimitOf(run),
                finalScore = run.bossDamageDealt,
            },
            cleared: false
        );
        return true;
    }

    public static BorderBlockadeSubmitRunRequest ToRequest(BorderBlockadeService.PendingRunContext run, bool cleared)
    {
        // Does nothing if Keep has frozen the log. A run without a score gets its log here, which
        // the request below relies on.
        FreezeLog(run);
        return new()
        {
            attemptId = run.attemptId,
            result =
                cleared ? RaidEnds.Won
                : run.timedOut ? RaidEnds.TimeOver
                : RaidEnds.Fallen,
            combatLog = run.combatLog!, // Frozen just now.
            score = run.scoreResult is not { } score
                ? new()
                : new()
                {
                    finalScore = score.finalScore,
                    clearTimeMilliseconds = score.clearTimeMilliseconds,
                    bossMaxHp = run.bossMaxHp,
                    damageDealt = score.damage,
                    scoreVersion = run.config?.UsesExtendedBossHealth == true ? ExtendedVersion : Version,
                    timeLimitMilliseconds = score.timeLimitMilliseconds,
                },
            idempotencyKey = "bb:submit:" + run.attemptId,
            appVersion = Application.Version,
        };
    }

    /// <summary>Ends the log of the fight and adds the heroes and their blessings.</summary>
    static void FreezeLog(BorderBlockadeService.PendingRunContext run)
    {
        const int MostBlessings = BorderBlockadeRaidLoadout.RaidSlotCount;
        // The first log stays, so heroes and blessings aren't added twice.
        if (run.combatLog is not null)
            return;
        BorderBlockadeCombatLog log = run.combatRecorder.Finish(Game.Current.Clock.RealTime);
        log.attemptId = run.attemptId;
        for (int at = 0; at < Math.Min(run.party.Count, RaidRules.PartySize); at++)
        {
            // The list of members may be shorter than the party. The hero's type then comes from
            // the party, and the skin is 0.
            BorderBlockadeService.PartyMember? member = run.partyMembers.ElementAtOrDefault(at);
            log.party.Add(
                new() { characterType = (int)(member?.playerType ?? run.party[at]), skinIndex = member?.skinIndex ?? 0 }
            );
        }
        log.blessings = [.. run.raidBlessPlacements.Take(MostBlessings)];
        // Only adds to the recorder's own mark: a log that had already dropped samples stays
        // truncated even if all blessings fit.
        log.truncated |= run.raidBlessPlacements.Count > MostBlessings;
        run.combatLog = log;
    }

    static BorderBlockadeService.ScoreResult Keep(
        BorderBlockadeService raid,
        BorderBlockadeService.PendingRunContext run,
        BorderBlockadeService.ScoreResult score,
        bool cleared
    )
    {
        // Practice stops at the first condition, so it never reaches the saved best score.
        score.isNewRecord =
            !run.practice
            && SaveLoadDataManager.Instance.TryRecordBorderBlockadeBestScore(
                run.eventId,
                run.difficulty,
                score.finalScore,
                score.clearTimeMilliseconds
            );
        // Stored before the run is preserved, so that the run handed over already has its score
        // and its log.
        run.scoreResult = score;
        FreezeLog(run);
        raid.Runs.Preserve(run, cleared).Watch("keeping the result of a fight at the border");
        return score;
    }
}
