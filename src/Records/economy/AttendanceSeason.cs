/// <summary>
/// A gift for each day on which somebody comes. A day that he misses costs him nothing: the next gift waits. After the
/// last one it begins anew.
/// </summary>
[Folder("gifts")]
public sealed class AttendanceSeason : ContentRecord, IChecked
{
    /// <summary>The board shown first has the highest.</summary>
    public int priority;

    /// <summary>
    /// A season for newcomers runs only for so many days after somebody's first sign-in, and only once; 0 for one that
    /// everybody has, round after round.
    /// </summary>
    public int newcomerDays;
    public List<Gift> days = [];

    public void Check(ContentCheck check)
    {
        check.That(newcomerDays >= 0, newcomerDays);
        check.That(days.Count > 0, days.Count, name: nameof(days));
    }
}
