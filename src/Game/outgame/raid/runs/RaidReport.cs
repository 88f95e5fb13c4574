/*
 * Turns a PendingRunContext into the request that is queued for the server. When a fight ends or
 * is submitted, the context calls LogOf once and then Write, and keeps both results, so later
 * calls there don't build them again. WriteSoFar takes the recorder's Look instead of its Finish
 * and stores nothing in the context's log or request. Both paths go through Describe.
 */
using Engine;

/// <summary>What the server hears of a fight: how it ended, its score, and its log.</summary>
static class RaidReport
{
    const int Version = 2,
        ExtendedVersion = 3;

    /// <summary>
    /// A victory outranks timedOut, so a won fight is reported as Won even if the flag is set.
    /// Without a worth the score stays at its defaults. The idempotencyKey depends on the attemptId
    /// alone, so each report of one attempt carries the same key.
    /// </summary>
    public static BorderBlockadeSubmitRunRequest Write(
        BorderBlockadeService.PendingRunContext run,
        BorderBlockadeCombatLog log,
        BorderBlockadeService.ScoreResult? worth,
        bool isWon
    ) =>
        new()
        {
            attemptId = run.attemptId,
            result =
                isWon ? RaidEnds.Won
                : run.timedOut ? RaidEnds.TimeOver
                : RaidEnds.Fallen,
            combatLog = log,
            score = worth is not { } score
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

    /// <summary>The result of a fight that goes on, as if it were given up now.</summary>
    public static BorderBlockadeSubmitRunRequest WriteSoFar(BorderBlockadeService.PendingRunContext run) =>
        Write(
            run,
            Describe(run, run.combatRecorder.Look(Game.Current.Clock.RealTime)),
            RaidScore.OfDefeat(run),
            isWon: false
        );

    /// <summary>Ends the log of the fight, and adds the heroes and their blessings.</summary>
    public static BorderBlockadeCombatLog LogOf(BorderBlockadeService.PendingRunContext run) =>
        Describe(run, run.combatRecorder.Finish(Game.Current.Clock.RealTime));

    /// <summary>
    /// Fills in the log it is given and returns that same object.
    /// </summary>
    static BorderBlockadeCombatLog Describe(BorderBlockadeService.PendingRunContext run, BorderBlockadeCombatLog log)
    {
        const int MostBlessings = BorderBlockadeRaidLoadout.RaidSlotCount;
        log.attemptId = run.attemptId;
        log.party = run.Fighters.ConvertAll(static hero => new BorderBlockadeCombatPartyMember
        {
            characterType = (int)hero.playerType,
            skinIndex = hero.skinIndex,
        });
        log.blessings = [.. run.raidBlessPlacements.Take(MostBlessings)];
        // The |= keeps a mark that the log already has; one placement above MostBlessings is
        // dropped and sets it.
        log.truncated |= run.raidBlessPlacements.Count > MostBlessings;
        return log;
    }
}
