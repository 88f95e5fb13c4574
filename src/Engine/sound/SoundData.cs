namespace Engine;

/// <summary>The samples of a clip, which may still be growing while they are played.</summary>
sealed class SoundData(long frames, int channels)
{
    // More than a voice uses up between two looks at the end of what is there.
    const int Margin = 9600;

    int _ready;

    public int Channels => channels;
    public int Frames { get; } = checked((int)frames);
    // Not cleared first: that would hold up the game for some milliseconds when a long piece begins.
    // The first frame follows the last one once more, so that a loop is smooth between the two.
    public short[] Samples { get; } = GC.AllocateUninitializedArray<short>(checked((int)(frames + 1) * channels));

    public bool IsComplete => Volatile.Read(ref _ready) == Frames;

    public bool CanPlayAt(long frame)
    {
        int ready = Volatile.Read(ref _ready);
        return ready == Frames || frame + Margin < ready;
    }

    public void Add(ReadOnlySpan<float> samples)
    {
        int at = _ready * channels, count = Math.Min(samples.Length, Frames * channels - at);
        for (int i = 0; i < count; i++) Samples[at + i] = (short)MathF.Round(Math.Clamp(samples[i], -1, 1) * short.MaxValue);
        int ready = _ready + count / channels;
        if (ready == Frames) CloseLoop();
        Volatile.Write(ref _ready, ready);
    }

    /// <summary>No more will come; what is missing stays silent.</summary>
    public void Close()
    {
        Samples.AsSpan(_ready * channels).Clear();
        CloseLoop();
        Volatile.Write(ref _ready, Frames);
    }

    void CloseLoop() => Samples.AsSpan(0, channels).CopyTo(Samples.AsSpan(Frames * channels));
}
