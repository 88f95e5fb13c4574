using Engine;

/// <summary>When a hero has last stepped out of the red. No blow of his foes begins on his new cell at once.</summary>
sealed class LastFlight
{
    double _at = double.NegativeInfinity;

    /// <summary>Called for as long as he is leaving a red cell.</summary>
    public void Note(Clock clock) => _at = clock.Time;

    public bool IsWithin(Clock clock, float seconds) => !clock.IsOver(_at + seconds);
}
