using System.Numerics;

namespace Engine;

/// <summary>
/// Mixes all sounds. A device asks for samples on its own thread through <see cref="Fill"/>; without one, whoever steps
/// the game calls <see cref="Step"/>. Everything else belongs to the game's thread, and neither ever waits for the
/// other.
/// </summary>
/// <param name="deviceTime">
/// The real time when a device asks for the samples; none when they are pulled by hand.
/// </param>
/// <param name="isSilent">
/// Nobody listens: sounds only run their time, at next to no cost, and no music is unpacked.
/// </param>
public sealed class SoundMixer(TimeProvider? deviceTime = null, bool isSilent = false)
{
    public const int Rate = 48000;
    public const int MaxVoices = 48;
    internal const int BlockFrames = 512;

    readonly Lock _gate = new();
    readonly AudioClock _clock = new(deviceTime);

    // The game writes into one list while the sound thread works through the other.
    SoundCommand[] _sent = new SoundCommand[256],
        _taken = new SoundCommand[256];
    int _sentCount;

    // Counts how often the lists were exchanged.
    int _batch = 1;
    SoundMix _mix = NewMix();

    // From here on only the sound thread.
    readonly SoundVoices _voices = new();
    readonly List<SoundFilter> _filters = new(8);
    readonly float[] _sum = new float[BlockFrames * 2];
    readonly SoundLimiter _limiter = new();
    double _steppedSeconds;
    SoundMix _heardMix = NewMix();

    /// <summary>The audio clock in seconds. It never runs back and doesn't know the game's time scale.</summary>
    public double Time => _clock.Now;

    /// <summary>
    /// How often the device has skipped so much sound that the clock had to jump. Whoever keeps time by it has lost his
    /// place. A device that falls silent for a while and goes on, such as a new one, doesn't count.
    /// </summary>
    public int ClockJumps => _clock.Jumps;

    /// <summary>How much later than it asks for sound the device lets the player hear it.</summary>
    public double DelaySeconds { get; set; }

    /// <summary>
    /// The audio time that a player heard at that moment, such as <see cref="Pointer.Time"/> or
    /// <see cref="Input.Time"/>.
    /// </summary>
    public double TimeAt(double wallClockSeconds) => _clock.At(wallClockSeconds) - DelaySeconds;

    public float Volume
    {
        get => _mix.Volume;
        set
        {
            lock (_gate)
                _mix.Volume = Math.Clamp(value, 0, 1);
        }
    }

    /// <summary>
    /// How many seconds of sound were mixed so far. Whatever starts later than that can start at its exact moment.
    /// </summary>
    public double FilledSeconds => _clock.Frames / (double)Rate;

    /// <summary>Where the listener is in the world, in cells.</summary>
    public Vector2 Ear
    {
        get => _mix.Ear;
        set
        {
            lock (_gate)
                _mix.Ear = value;
        }
    }

    /// <summary>All sound stands still, and still counts as playing. The clock goes on.</summary>
    public bool IsPaused
    {
        get => _mix.IsPaused;
        set
        {
            lock (_gate)
                _mix.IsPaused = value;
        }
    }

    public float GetVolume(SoundGroup group) => _mix.Groups[(int)group];

    public void SetVolume(SoundGroup group, float volume)
    {
        lock (_gate)
            _mix.Groups[(int)group] = Math.Clamp(volume, 0, 1);
    }

    /// <summary>Writes the next samples, left and right in turn.</summary>
    public void Fill(Span<float> samples)
    {
        long now = _clock.Frames;
        TakeCommands(now);
        _clock.Fill(samples.Length / 2);
        for (; samples.Length > 0; now += BlockFrames)
        {
            Span<float> block = samples[..Math.Min(samples.Length, BlockFrames * 2)];
            FillBlock(block, now);
            samples = samples[block.Length..];
        }
    }

    /// <summary>Mixes this many seconds of sound that nobody hears.</summary>
    public void Step(double seconds)
    {
        // The end is counted from the start, or the parts of frames would add up.
        _steppedSeconds += seconds;
        Span<float> unheard = stackalloc float[BlockFrames * 2];
        long end = (long)Math.Round(_steppedSeconds * Rate);
        while (_clock.Frames < end)
            Fill(unheard[..(int)Math.Min(unheard.Length, (end - _clock.Frames) * 2)]);
    }

    internal SoundData? Open(SoundClip clip) => isSilent ? null : clip.Open();

    internal void Send(in SoundCommand command)
    {
        lock (_gate)
        {
            SoundSource source = command.Source;
            // The last of several changes replaces the others, so a device that has stopped asking can't fill the
            // memory.
            if (command.Kind == SoundCommandKind.Change && source.Waiting.Batch == _batch)
            {
                _sent[source.Waiting.Index].Settings = command.Settings;
                return;
            }
            if (_sentCount == _sent.Length)
                Array.Resize(ref _sent, _sentCount * 2);
            source.Waiting = (_batch, _sentCount);
            _sent[_sentCount++] = command;
        }
    }

    void TakeCommands(long now)
    {
        // When the game is sending at this very moment, its commands wait for the next buffer, since the device can't
        // wait.
        if (!_gate.TryEnter())
            return;
        int count = _sentCount;
        try
        {
            _heardMix = _mix;
            (_sent, _taken) = (_taken, _sent);
            _sentCount = 0;
            _batch++;
        }
        finally
        {
            _gate.Exit();
        }

        foreach (ref readonly SoundCommand command in _taken.AsSpan(0, count))
            _voices.Obey(command, now);
        Array.Clear(_taken, 0, count);
    }

    void FillBlock(Span<float> output, long now)
    {
        int frames = output.Length / 2;
        Span<float> sum = _sum.AsSpan(0, output.Length);
        sum.Clear();
        _voices.ChooseHeard(_heardMix, now);
        for (int i = 0; i < _voices.Count; i++)
        {
            SoundVoice voice = _voices[i];
            Span<float> target = voice.Filter is { } filter && !isSilent ? InputOf(filter, output.Length) : sum;
            if (!voice.Play(target, frames, now))
                _voices.Free(i--);
        }
        for (int i = _filters.Count - 1; i >= 0; i--)
            if (!_filters[i].AddTo(sum))
                _filters.RemoveAt(i);
        _limiter.Apply(sum, output);
    }

    Span<float> InputOf(SoundFilter filter, int length)
    {
        if (!_filters.Contains(filter))
            _filters.Add(filter);
        return filter.Input.AsSpan(0, length);
    }

    static SoundMix NewMix()
    {
        var mix = new SoundMix { Volume = 1 };
        foreach (SoundGroup group in Enum.GetValues<SoundGroup>())
            mix.Groups[(int)group] = 1;
        return mix;
    }
}
