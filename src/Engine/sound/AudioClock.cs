namespace Engine;

/// <summary>
/// Seconds of sound since the start. A device asks for sound in lumps and never quite on time, so between two lumps the
/// clock follows the real time and is bent gently towards the count of frames: it neither jumps nor runs back.
/// Without a device it is that count itself.
/// </summary>
sealed class AudioClock(TimeProvider? deviceTime)
{
    // A device that stops asking stops the clock this much later; a shorter hitch passes unnoticed.
    const double SlackSeconds = 0.05;

    // Further off than this, the device has skipped sound, and following slowly would take too long.
    const double JumpSeconds = 0.2;

    // What the clock followed since each of the newest lumps: presses are told a while after they happened.
    readonly Line[] _lines = new Line[64];
    long _frames;
    long _latest;
    int _jumps;

    // Odd while a line is being written.
    int _version;

    // How many lumps there were, and how many of them before the sound last broke off.
    int _count,
        _steadyFrom;

    /// <summary>How many frames were filled so far: the exact moment at which the next one will sound.</summary>
    public long Frames => Volatile.Read(ref _frames);

    public int Jumps => Volatile.Read(ref _jumps);

    public double Now
    {
        get
        {
            double now = At(null);
            // Two threads may look at the same time, and the later look must not get the earlier time.
            // Positive numbers keep their order when their bits are read as a whole number.
            long mine = BitConverter.DoubleToInt64Bits(now),
                seen = Volatile.Read(ref _latest);
            while (mine > seen)
            {
                long before = Interlocked.CompareExchange(ref _latest, mine, seen);
                if (before == seen)
                    return now;
                seen = before;
            }
            return BitConverter.Int64BitsToDouble(seen);
        }
    }

    /// <summary>
    /// The time that the clock showed at that moment of the device's time; left out, now. Without a device both times
    /// are the same.
    /// </summary>
    public double At(double? seconds)
    {
        if (deviceTime is null)
            return seconds ?? Frames / (double)SoundMixer.Rate;
        while (true)
        {
            int version = Volatile.Read(ref _version);
            double shown = Follow(
                seconds is { } moment ? (long)(moment * deviceTime.TimestampFrequency) : deviceTime.GetTimestamp()
            );
            Interlocked.MemoryBarrier();
            if (version % 2 == 0 && version == Volatile.Read(ref _version))
                return shown;
        }
    }

    /// <summary>The device has asked for so many frames. Only its own thread calls this.</summary>
    public void Fill(int frames)
    {
        if (deviceTime is not null)
            AddLine(frames, deviceTime.GetTimestamp());
        Volatile.Write(ref _frames, _frames + frames);
    }

    void AddLine(int frames, long stamp)
    {
        double asked = _frames / (double)SoundMixer.Rate,
            shown = Follow(stamp),
            due = asked;
        // A device asks late and never early, so the lumps that were least late tell how its sound runs.
        for (int i = Math.Max(_steadyFrom, _count - _lines.Length); i < _count; i++)
            due = Math.Max(due, _lines[i % _lines.Length].Asked + Seconds(_lines[i % _lines.Length].Stamp, stamp));
        // The lump came so late that there was silence, and the sound runs that much later from now on.
        if (due - asked > SlackSeconds)
            (_steadyFrom, due) = (_count, asked);
        if (_frames == 0 || asked - shown > JumpSeconds)
        {
            if (_frames > 0)
                Volatile.Write(ref _jumps, _jumps + 1);
            shown = due = asked;
        }
        // Most of the difference is gone within half a second.
        double speed = 1 + (due - shown) * 2;
        Interlocked.Increment(ref _version);
        _lines[_count++ % _lines.Length] = new(
            stamp,
            asked,
            shown,
            speed,
            asked + frames / (double)SoundMixer.Rate + SlackSeconds
        );
        Interlocked.Increment(ref _version);
    }

    double Follow(long stamp)
    {
        if (_count == 0)
            return 0;
        int at = _count - 1,
            oldest = Math.Max(0, _count - _lines.Length);
        while (at > oldest && _lines[at % _lines.Length].Stamp > stamp)
            at--;
        Line line = _lines[at % _lines.Length];
        return Math.Clamp(line.Shown + Seconds(line.Stamp, stamp) * line.Speed, 0, line.Limit);
    }

    // Called only when there is a device.
    double Seconds(long from, long to) => (to - from) / (double)deviceTime!.TimestampFrequency;

    /// <summary>What was asked for and shown at the moment of a lump, and how the clock went on from there.</summary>
    readonly record struct Line(long Stamp, double Asked, double Shown, double Speed, double Limit);
}
