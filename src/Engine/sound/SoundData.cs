namespace Engine;

/// <summary>The samples of a clip, which may still be growing while they are played.</summary>
sealed class SoundData(int frames, int channels)
{
    // More than a voice uses up between two looks at the end of what is there.
    const int Margin = 9600;

    short[]? _samples;
    int _ready;

    public int Channels => channels;
    public int Frames => frames;

    /// <summary>
    /// The memory is taken with the first samples, so the thread that unpacks a long piece waits for it and not the
    /// game.
    /// </summary>
    // A curve through a frame needs one before and two behind. So the last frame also stands before the first, and the
    // first two follow the last: a loop is as smooth there as anywhere.
    public short[] Samples => _samples ??= GC.AllocateUninitializedArray<short>(checked((frames + 3) * channels));

    public bool IsComplete => Volatile.Read(ref _ready) == Frames;

    public bool CanPlayAt(long frame)
    {
        int ready = Volatile.Read(ref _ready);
        return ready == Frames || frame + Margin < ready;
    }

    public void Add(ReadOnlySpan<float> samples)
    {
        Span<short> rest = Rest;
        int count = Math.Min(samples.Length, rest.Length);
        for (int i = 0; i < count; i++)
            rest[i] = ToWhole(samples[i]);
        Grow(count);
    }

    public void Add(ReadOnlySpan<short> samples)
    {
        samples.CopyTo(Rest);
        Grow(samples.Length);
    }

    /// <summary>No more will come; what is missing stays silent.</summary>
    public void Close()
    {
        Rest.Clear();
        Grow(Rest.Length);
    }

    public static short ToWhole(float sample) => (short)MathF.Round(Math.Clamp(sample, -1, 1) * short.MaxValue);

    Span<short> Rest => Samples.AsSpan((1 + _ready) * channels, (Frames - _ready) * channels);

    void Grow(int samples)
    {
        if (_ready == 0)
            Samples.AsSpan(0, channels).Clear();
        int ready = _ready + samples / channels;
        if (ready == Frames)
            CloseLoop();
        Volatile.Write(ref _ready, ready);
    }

    void CloseLoop()
    {
        for (int i = 0; i < channels; i++)
        {
            Samples[i] = Samples[Frames * channels + i];
            Samples[(Frames + 1) * channels + i] = Samples[channels + i];
            Samples[(Frames + 2) * channels + i] = Samples[2 * channels + i];
        }
    }
}
