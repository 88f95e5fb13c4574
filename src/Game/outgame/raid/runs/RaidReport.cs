using Engine;

/// <summary>What the server hears of a fight: how it ended, its score, and its log.</summary>
static class RaidReport
{
    const int Version = 2,
        ExtendedVersion = 3;

    public static BorderBlockadeSubmitRunRequest Write(
        BorderBlockadeService.PendingRunContext run,
        BorderBlockadeCombatLog log,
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

    /// <summary>Ends the log of the fight, and adds the heroes and their blessings.</summary>
    public static BorderBlockadeCombatLog LogOf(BorderBlockadeService.PendingRunContext run)
    {
        const int MostBlessings = BorderBlockadeRaidLoadout.RaidSlotCount;
        BorderBlockadeCombatLog log = run.combatRecorder.Finish(Game.Current.Clock.RealTime);
        log.attemptId = run.attemptId;
        foreach (BorderBlockadeService.PartyMember hero in run.Fighters)
            log.party.Add(new() { characterType = (int)hero.playerType, skinIndex = hero.skinIndex });
        log.blessings = [.. run.raidBlessPlacements.Take(MostBlessings)];
        log.truncated |= run.raidBlessPlacements.Count > MostBlessings;
        return log;
    }
}
