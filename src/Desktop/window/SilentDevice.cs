using System.Diagnostics;
using Engine;

/// <summary>
/// Takes sound as fast as a device would, and nobody hears it. So the clock of all sounds runs on without a device, and
/// the game with it.
/// </summary>
sealed class SilentDevice : IDisposable
{
    const int LumpMilliseconds = 10,
        LumpFrames = SoundMixer.Rate * LumpMilliseconds / 1000,
        MostLateFrames = SoundMixer.Rate / 4;

    readonly Action<Span<float>> _fill;
    readonly ManualResetEventSlim _isOver = new();
    readonly Thread _thread;

    public SilentDevice(Action<Span<float>> fill)
    {
        _fill = fill;
        _thread = new Thread(Play) { Name = "silence", IsBackground = true };
        _thread.Start();
    }

    /// <summary>Nothing is asked for after this.</summary>
    public void Dispose()
    {
        _isOver.Set();
        _thread.Join();
        _isOver.Dispose();
    }

    void Play()
    {
        var lump = new float[LumpFrames * 2];
        long begun = Stopwatch.GetTimestamp(),
            played = 0;
        while (!_isOver.Wait(LumpMilliseconds))
        {
            long due = (long)(Stopwatch.GetElapsedTime(begun).TotalSeconds * SoundMixer.Rate);
            // A machine that has slept for a night has no night of sound to catch up on.
            for (played = Math.Max(played, due - MostLateFrames); played + LumpFrames <= due; played += LumpFrames)
                _fill(lump);
        }
    }
}
