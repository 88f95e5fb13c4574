/// <summary>All that can be achieved. Game and server count by it alike.</summary>
[Folder("achievements")]
public sealed class AchievementList : ContentRecord, IChecked
{
    public const string ResourceName = "achievements";

    public List<Achievement> achievements = [];

    /// <summary>Null for one that there isn't.</summary>
    public Achievement? Find(string? id) => achievements.Find(one => one.id == id);

    public void Check(ContentCheck check)
    {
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

    // These texts are told the step, or the chapter if there is one.
    public string title = "",
        description = "",
        icon = "";
    public int chapter;

    /// <summary>
    /// A repeating one has a step each time that so many more are counted; 0 for one with steps of its own.
    /// </summary>
    public int every;
    public int most = 2500;

    /// <summary>Of each step of a repeating one.</summary>
    public int gems;
    public List<AchievementStep> steps = [];

    /// <summary>
    /// What a device counts and tells: there can't be more on a floor. 0 for what the server counts itself.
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
