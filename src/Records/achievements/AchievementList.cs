/// <summary>All achievements. Game and server both count by this list.</summary>
[Folder("achievements")]
public sealed class AchievementList : ContentRecord, IChecked
{
    public const string ResourceName = "achievements";

    public List<Achievement> achievements = [];

    /// <summary>Null when there is no such achievement.</summary>
    public Achievement? Find(string? id) => achievements.Find(one => one.id == id);

    public void Check(ContentCheck check)
    {
        foreach ((int place, Achievement one) in achievements.Index())
            if (AchievedTotals.Has(one.counts) == one.onAFloor > 0)
                check.Mistake(
                    one.onAFloor > 0
                        ? $"{one.id}: AchievedTotals has {one.counts}, so \"onAFloor\" limits nothing"
                        : $"{one.id}: nobody counts {one.counts}; devices do it with \"onAFloor\", or AchievedTotals",
                    nameof(achievements),
                    place
                );
        // All steps of one that repeats are alike, so its first is enough.
        foreach (Achievement one in achievements)
            check.That(
                one.Steps > 0
                    && Enumerable
                        .Range(1, one.every > 0 ? 1 : one.Steps)
                        .All(step => one.TargetOf(step) > one.TargetOf(step - 1) && one.GemsOf(step) > 0),
                one.id,
                name: nameof(achievements)
            );
        check.That(
            achievements.DistinctBy(static one => one.id, StringComparer.OrdinalIgnoreCase).Count()
                == achievements.Count,
            achievements.Count,
            name: nameof(achievements)
        );
    }
}

/// <summary>Counts one thing, and pays for each step on the way.</summary>
public sealed class Achievement
{
    public string id = "";
    public AchievementTriggerType counts;

    // The texts can name the step, or the chapter if there is one.
    public string title = "",
        description = "",
        icon = "";
    public int chapter;

    /// <summary>
    /// For an achievement that repeats: how many more each of its steps needs. 0 for one that lists its steps.
    /// </summary>
    public int every;
    public int most = 2500;

    /// <summary>What each step pays when the achievement repeats.</summary>
    public int gems;
    public List<AchievementStep> steps = [];

    /// <summary>
    /// For what the player's device counts: how many there can be on one floor, which limits what the server believes.
    /// 0 for what follows from the account's progress.
    /// </summary>
    public int onAFloor;

    public int Steps => every > 0 ? most : steps.Count;

    /// <summary>How many steps are done.</summary>
    public int DoneAt(int total)
    {
        if (every > 0)
            return Math.Clamp(total / every, 0, most);
        int done = 0;
        while (done < steps.Count && steps[done].at <= total)
            done++;
        return done;
    }

    /// <param name="step">From 1.</param>
    public int TargetOf(int step) =>
        step < 1 ? 0
        : every > 0 ? every * step
        : steps[step - 1].at;

    /// <inheritdoc cref="TargetOf"/>
    public int GemsOf(int step) => every > 0 ? gems : steps[step - 1].gems;
}

public sealed class AchievementStep
{
    public int at,
        gems;
}
