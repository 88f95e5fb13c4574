/*
 * Finds campaign stages and judges whether a player is strong enough for them. TryResolve goes
 * from a route to a chapter by its id, and the chapter then searches its blocks for the stage. The
 * setting found this way can be given to CalculateRecommendedCombatPower, whose result
 * MeetsRecommendedCombatPowerRatio compares with the player's power. Check looks for repeated ids,
 * unusable milestones and chapters whose star seed orders fall behind the chapter before.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>The whole campaign: its chapters, what stars are worth, and how strong a player should be.</summary>
[Folder("campaign/catalog")]
public sealed class CampaignCatalogData : ContentRecord, IChecked
{
    const CampaignDifficulty Normal = CampaignDifficulty.Normal;

    public const string DefaultResourcesPath = "Campaign/CampaignCatalog";

    public float recommendedCombatPowerCoefficient = 200;
    public List<CampaignChapterDefinition> chapters = [];
    public List<CampaignStarRewardMilestoneDefinition> starRewardMilestones = [];

    /// <summary>
    /// The content is looked up by the bare record name, so the folder is cut off:
    /// "Campaign/CampaignCatalog" becomes "CampaignCatalog".
    /// </summary>
    public static CampaignCatalogData LoadDefault() =>
        Game.Of<Content>().Get<CampaignCatalogData>(Path.GetFileName(DefaultResourcesPath));

    /// <summary>
    /// Takes the first match and respects case, so a second chapter with the same id could not be
    /// reached.
    /// </summary>
    public CampaignChapterDefinition? GetChapter(string? chapterId) =>
        chapters.Find(chapter => chapter.chapterId == chapterId);

    public int CalculateRecommendedCombatPower(StageSetting? setting) =>
        setting is null ? 0 : PowerFor(setting.enemyHpMultiplier, setting.enemyAtkMultiplier);

    /// <summary>The power that is recommended against enemies with these multipliers, in special modes too.</summary>
    public int PowerFor(float enemyHpMultiplier, float enemyAtkMultiplier) =>
        RecommendedPower.Of(enemyHpMultiplier, enemyAtkMultiplier, recommendedCombatPowerCoefficient);

    /// <summary>
    /// A recommendation of 0, as for a missing setting, is never met. With 500 recommended and a
    /// ratio of 4, a power of 2000 is just enough.
    /// </summary>
    public static bool MeetsRecommendedCombatPowerRatio(
        float playerCombatPower,
        int recommendedCombatPower,
        float requiredRatio
    ) =>
        recommendedCombatPower >= 1 && requiredRatio > 0 && playerCombatPower >= recommendedCombatPower * requiredRatio;

    /// <param name="chapter">Given whenever the chapter exists, even if it lacks the stage.</param>
    public bool TryResolve(
        CampaignStageRoute? route,
        [NotNullWhen(true)] out CampaignChapterDefinition? chapter,
        [NotNullWhen(true)] out StageSetting? setting
    )
    {
        chapter = null;
        setting = null;
        if (route is not { IsValid: true })
            return false;
        // Set before the stage is looked up, so the caller keeps the chapter even when the result
        // is false.
        chapter = GetChapter(route.chapterId);
        return chapter?.TryGetStageSetting(route.difficulty, route.stageIndex, out setting) == true;
    }

    public void Check(ContentCheck check)
    {
        foreach (string id in Twice(chapters.Select(chapter => chapter.chapterId)))
            check.Mistake($"two chapters are called {id}", nameof(chapters));
        // Pairs each chapter with the one after it: A, B, C gives A-B and B-C. The order of the
        // list therefore matters, and a single chapter gives no pair.
        foreach (
            (CampaignChapterDefinition before, CampaignChapterDefinition chapter) in chapters.Zip(chapters.Skip(1))
        )
        {
            // The index is one past the last normal stage: after 10 stages, numbered 0 to 9, it
            // asks for the order of stage 10. The next chapter may start there or higher.
            int next = before.GetStarSeedRewardOrder(Normal, before.GetStageCount(Normal));
            if (chapter.GetStageCount(Normal) > 0 && chapter.GetStarSeedRewardOrder(Normal, 0) < next)
                check.Mistake(
                    $"{chapter.chapterId} would pay like earlier stages: "
                        + $"its {nameof(chapter.normalStarSeedRewardStartOrderOverride)} must be {next} or more",
                    nameof(chapters)
                );
        }
        foreach (string id in Twice(starRewardMilestones.Select(milestone => milestone.rewardId)))
            check.Mistake($"two rewards are called \"{id}\"", nameof(starRewardMilestones));
        foreach (CampaignStarRewardMilestoneDefinition milestone in starRewardMilestones)
            if (
                string.IsNullOrWhiteSpace(milestone.rewardId)
                || milestone.requiredStars < 1
                || milestone.shineCrystalAmount < 1
            )
                check.Mistake(
                    $"the reward \"{milestone.rewardId}\" needs a name, stars and an amount",
                    nameof(starRewardMilestones)
                );
    }

    /// <summary>
    /// Gives each repeated name once, however often it occurs: a, b, a, a yields only a.
    /// </summary>
    static IEnumerable<string> Twice(IEnumerable<string> names) =>
        names.GroupBy(name => name).Where(same => same.Count() > 1).Select(same => same.Key);
}
