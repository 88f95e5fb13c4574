using Engine;

/// <summary>
/// Where a play is in its song. Sound, presses and pictures have three clocks, and here each becomes seconds of the
/// song: what is planned goes by the sound that is mixed, what is judged and seen by what the player heard when it
/// happened.
/// </summary>
/// <param name="offset">How much later than the music this player's presses and pictures are.</param>
sealed class SongClock(double offset)
{
    /// <summary>
    /// A start that is planned sooner might come too late for the next buffer, and the song would lag behind its beats.
    /// </summary>
    const double PlanSeconds = 0.1;

    readonly SoundMixer _mixer = Game.Of<SoundMixer>();
    readonly Input _input = Game.Of<Input>();
    double _least = double.NegativeInfinity,
        _acceptedFrom;
    double? _held;

    public double Offset => offset;

    /// <summary>The audio time at which the song's own time is 0.</summary>
    public double Start { get; private set; }

    public bool IsHeld => _held is not null;

    /// <summary>Where the music is that the player hears.</summary>
    public double AudioTime => _held ?? At(_input.StepEnd);

    /// <summary>
    /// The moment that is judged and seen. Steps that make up for a slow picture lie behind the sound, and so do the
    /// presses that are told in them.
    /// </summary>
    public double PlayTime => AudioTime - offset;

    /// <summary>How far the sound is mixed.</summary>
    public double SoundTime => _mixer.Time - Start;

    public void Begin(double leadInSeconds) => Go(_mixer.Time + leadInSeconds);

    /// <param name="at">In place of now, when now can't be trusted.</param>
    public void Hold(double? at = null) => _held ??= at ?? AudioTime;

    /// <summary>Goes on from where it was held. The music has to be planned for <see cref="Start"/> anew.</summary>
    public void Resume()
    {
        double held = AudioTime;
        _held = null;
        _least = held;
        Go(Math.Max(_mixer.Time, _mixer.FilledSeconds) + PlanSeconds - held);
    }

    /// <summary>Null for a press from before the start or the last break.</summary>
    /// <param name="pressed">Seconds of the wall clock.</param>
    public double? TimeOf(double pressed) => pressed < _acceptedFrom ? null : At(pressed) - offset;

    void Go(double start)
    {
        Start = start;
        _acceptedFrom = _input.StepEnd;
    }

    /// <summary>Until the planned start is heard, it stays where it was held.</summary>
    double At(double moment) => Math.Max(_least, _mixer.TimeAt(moment) - Start);
}
