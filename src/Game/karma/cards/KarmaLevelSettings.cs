/// <summary>How much karma each level takes, where there is no <see cref="KarmaGradeTable"/>.</summary>
public sealed class KarmaLevelSettings
{
    const float Least = 0.1f;

    public List<float> xpRequiredPerLevel = [1];
    public float defaultXpRequired = 1;

    public float GetRequiredXpForLevel(int currentLevel) =>
        currentLevel < 0
            ? defaultXpRequired
            : Math.Max(
                Least,
                currentLevel < xpRequiredPerLevel.Count ? xpRequiredPerLevel[currentLevel] : defaultXpRequired
            );
}
