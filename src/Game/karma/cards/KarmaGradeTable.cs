/// <summary>How much karma each level takes.</summary>
[Folder("karma/levels")]
public sealed class KarmaGradeTable : ContentRecord, IChecked
{
    const int BeyondTheTable = 1000;

    /// <summary>The points for each level, from the first one on.</summary>
    public List<int> requirements = [10, 20, 30, 40, 50];

    public bool IsValid => requirements.Count > 0;

    /// <param name="grade">The level that was reached; 0 at first.</param>
    public int GetRequirement(int grade)
    {
        if (!IsValid)
            throw new InvalidOperationException("[KarmaGradeTable] There are no requirements.");
        return grade >= requirements.Count ? BeyondTheTable : Math.Max(1, requirements[grade]);
    }

    public void Check(ContentCheck check) =>
        check.That(
            IsValid && requirements.TrueForAll(needed => needed > 0),
            requirements.Count,
            "at least one level, each above 0"
        );
}
