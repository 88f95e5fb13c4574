/// <summary>A special mode pays more on some days. Never rename it: entries refer to it by name.</summary>
[Folder("modes/boosts", Many = true)]
public sealed class ModeBoost : ContentRecord, IChecked
{
    /// <summary>The most by which boost and stake together can multiply the plain reward.</summary>
    public const int HighestMultiplier = 10;

    public GameModeType mode;
    public int rewardMultiplier = 2;

    /// <summary>The days of the week on which it pays more, as the game counts days.</summary>
    public List<DayOfWeek> days = [];

    public void Check(ContentCheck check)
    {
        check.That(rewardMultiplier is >= 2 and <= HighestMultiplier, rewardMultiplier);
        check.That(days.Count > 0, days.Count, name: nameof(days));
    }
}
