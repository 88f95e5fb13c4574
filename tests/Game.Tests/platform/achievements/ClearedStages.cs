/// <summary>An answer of the server about the achievement for cleared stages.</summary>
static class ClearedStages
{
    /// <summary>
    /// The same trigger number ties the progress to its tiers. With 1 stage only the first target
    /// is reached, with 2 the second as well. The third tier is given no target, so its targetValue
    /// keeps its default.
    /// </summary>
    public static AchievementStateResponse Told(int stages) =>
        new()
        {
            ok = true,
            definitionEntries =
            [
                new()
                {
                    triggerType = (int)AchievementTriggerType.ClearStage,
                    tiers =
                    [
                        new() { tierOrder = 1, targetValue = 1 },
                        new() { tierOrder = 2, targetValue = 2 },
                        new() { tierOrder = 3 },
                    ],
                },
            ],
            progressEntries = [new() { triggerType = (int)AchievementTriggerType.ClearStage, progress = stages }],
        };
}
