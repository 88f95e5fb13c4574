using Engine;

/// <summary>
/// Tells where a play is in its song. Sound, presses and pictures each have a clock of their own, and here all of them
/// become seconds of the song. Sounds are planned by what is being mixed (<see cref="SoundTime"/>), which the player
/// will only hear a moment later. Presses are judged, and foes shown, by what he hears now (<see cref="PlayTime"/>).
/// </summary>
/// <param name="offset">How much later than the music this player's presses and pictures are.</param>
sealed class SongClock(double offset)
{
    /// <summary>
    /// How far ahead the music's start is planned. With less, it could miss the next sound buffer, and the song would
    /// lag behind its beats.
    /// </summary>
    const double PlanSeconds = 0.1;

    readonly SoundMixer _mixer = Game.Of<SoundMixer>();
    readonly Input _input = Game.Of<Input>();

    /// <summary>Where the song was last held. It never runs back behind that.</summary>
    double _least = double.NegativeInfinity;

    /// <summary>Presses from before this moment don't count, in wall-clock seconds.</summary>
    double _acceptedFrom;

    /// <summary>Where the song is held; null while it runs.</summary>
    double? _held;

    public double Offset => offset;

    /// <summary>The audio time at which the song's own time is 0.</summary>
    public double Start { get; private set; }

    public bool IsHeld => _held is not null;

    /// <summary>The second of the song that the player hears.</summary>
    public double AudioTime => _held ?? At(_input.StepEnd);

    /// <summary>
    /// The second of the song that is judged and shown. After a slow picture the game catches up in several steps, and
    /// each of them gets the second that belongs to it, together with its presses.
    /// </summary>
    public double PlayTime => AudioTime - offset;

    /// <summary>The second of the song up to which the sound is mixed.</summary>
    public double SoundTime => _mixer.Time - Start;

    public void Begin(double leadInSeconds) => Go(_mixer.Time + leadInSeconds);

    /// <param name="at">The second of the song to stop at, if the clock's own can't be trusted.</param>
    public void Hold(double? at = null) => _held = at ?? AudioTime;

    /// <summary>
    /// Goes on from where it was held. The caller has to plan the music anew, by <see cref="Start"/>.
    /// </summary>
    public void Resume()
    {
        double held = AudioTime;
        _held = null;
        _least = held;
        Go(Math.Max(_mixer.Time, _mixer.FilledSeconds) + PlanSeconds - held);
    }

    /// <summary>The second of the song to which a press belongs. Null for a press from before the last start.</summary>
    /// <param name="pressed">Seconds of the wall clock.</param>
    public double? TimeOf(double pressed) => pressed < _acceptedFrom ? null : At(pressed) - offset;

    void Go(double start)
    {
        Start = start;
        _acceptedFrom = _input.StepEnd;
    }

    /// <summary>
    /// The second of the song at a moment. Until the planned start is heard, it stays where it was held.
    /// </summary>
    double At(double moment) => Math.Max(_least, _mixer.TimeAt(moment) - Start);
}
