/// <summary>
/// What the upgrades of an account give and cost. A later range may begin cheaper than the one before it ended.
/// </summary>
[Folder("astra/upgrades")]
public sealed class AstraProgressionConfig : ContentRecord, IChecked
{
    public const string ResourcePath = "AstraProgressionConfig";

    const int CostPerLevelWithoutRules = 150;

    public int attackBonusPerLevel = 1;
    public int hpBonusPerLevel = 20;

    /// <summary>
    /// For each gift that heals after a kill: its chance, and what it heals in percent of full health.
    /// </summary>
    public float healOnKillChance = 0.01f;
    public float healOnKillPercent = 5;
    public List<AstraCostRule> costRules = [];

    /// <summary>Levels outside of all rules cost what the last rule says.</summary>
    public int GetUpgradeCostForLevel(int level) =>
        costRules.Count == 0
            ? Math.Max(0, level) * CostPerLevelWithoutRules
            : (costRules.Find(rule => rule.Contains(level)) ?? costRules[^1]).Evaluate(level);

    public int GetUpgradeCostForTotalLevel(int totalLevel) => GetUpgradeCostForLevel(totalLevel);

    public void Check(ContentCheck check)
    {
        check.That(attackBonusPerLevel >= 1, attackBonusPerLevel);
        check.That(hpBonusPerLevel >= 1, hpBonusPerLevel);
        for (int i = 0; i < costRules.Count; i++)
        {
            AstraCostRule rule = costRules[i];
            if (rule.minTotalLevel > rule.maxTotalLevel)
                check.Mistake($"the rule from level {rule.minTotalLevel} ends before it begins", nameof(costRules));
            if (i > 0 && rule.minTotalLevel <= costRules[i - 1].maxTotalLevel)
                check.Mistake(
                    $"the rule from level {rule.minTotalLevel} must begin after the one before it has ended",
                    nameof(costRules)
                );
        }
    }
}
