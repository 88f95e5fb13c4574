/// <summary>What a run on the campaign pays in star seeds. Game and server must count alike.</summary>
public static class StarSeedReward
{
    /// <summary>Every run pays at least this part of its reward.</summary>
    public const float LeastScale = 0.01f;

    const int AFloor = 50;

    /// <param name="order">The stage's place in the scale of rewards, from 1.</param>
    /// <param name="scale">Below 1 for stages that are long behind the player.</param>
    public static int Amount(int order, int floors, int multiplier, float scale) =>
        (int)MathF.Floor(Math.Clamp(scale, LeastScale, 1) * (Math.Max(1, multiplier) * floors * order * AFloor));

    /// <summary>
    /// The place of a stage in that scale: one after another, and the hard ones after the normal ones.
    /// </summary>
    /// <param name="normalStart">
    /// Where the normal stages begin. 0 stands for the usual value, also for the next two.
    /// </param>
    public static int Order(
        CampaignDifficulty difficulty,
        int stageIndex,
        int normalStages,
        int normalStart,
        int hardStart,
        int step
    )
    {
        int start = Math.Max(1, normalStart);
        step = Math.Max(1, step);
        if (difficulty == CampaignDifficulty.Hard)
            start = hardStart > 0 ? hardStart : start + step * normalStages;
        return start + Math.Max(0, stageIndex) * step;
    }
}
