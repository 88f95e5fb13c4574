/// <summary>
/// Counts what a fight was worth: the damage to the boss and, after a victory, a bonus for the time that was left.
/// </summary>
static class RaidScore
{
    const int HeroMilliseconds = (int)(BorderBlockadePartyRuntime.HeroCorrosionDurationSeconds * 1000);

    /// <summary>How long the whole party can fight.</summary>
    public static int LimitOf(BorderBlockadeService.PendingRunContext run) =>
        HeroMilliseconds * Math.Clamp(run.party.Count, 1, RaidRules.PartySize);

    public static BorderBlockadeService.ScoreResult OfVictory(
        BorderBlockadeService.PendingRunContext run,
        long bossMaxHp,
        float secondsLeft
    )
    {
        int limit = LimitOf(run),
            left = (int)Math.Clamp(MathF.Round(secondsLeft * 1000), 0, limit);
        // A victory in the very last moment brings no bonus.
        long final = BorderBlockadeBossHealth.Score(bossMaxHp, left, limit);
        return new()
        {
            damage = bossMaxHp,
            timeLimitMilliseconds = limit,
            clearTimeMilliseconds = limit - left,
            timeBonus = final - bossMaxHp,
            finalScore = final,
        };
    }

    public static BorderBlockadeService.ScoreResult OfDefeat(BorderBlockadeService.PendingRunContext run) =>
        new()
        {
            damage = run.bossDamageDealt,
            timeLimitMilliseconds = LimitOf(run),
            clearTimeMilliseconds = LimitOf(run),
            finalScore = run.bossDamageDealt,
        };
}
