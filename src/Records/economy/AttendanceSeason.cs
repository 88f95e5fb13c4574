/// <summary>
/// A gift for each day on which a player comes. Missed days cost nothing: the next gift waits. After the last gift the
/// season begins anew.
/// </summary>
[Folder("gifts")]
public sealed class AttendanceSeason : ContentRecord, IChecked
{
    /// <summary>Boards with a higher priority are shown first.</summary>
    public int priority;

    /// <summary>
    /// For a season that only newcomers have, and only once: how many days after their first sign-in it lasts. 0 for a
    /// season that everybody has, round after round.
    /// </summary>
    public int newcomerDays;
    public List<Gift> days = [];

    public void Check(ContentCheck check)
    {
        check.That(newcomerDays >= 0, newcomerDays);
        check.That(days.Count > 0, days.Count, name: nameof(days));
    }
}
