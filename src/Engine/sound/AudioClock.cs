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

    long _frames;
    long _latest;
    // The line that the clock follows. The version is odd while it is being changed.
    int _version;
    long _stamp;
    double _seconds, _speed, _limit;

    /// <summary>How many frames were filled so far: the exact moment at which the next one will sound.</summary>
    public long Frames => Volatile.Read(ref _frames);

    public double Now
    {
        get
        {
            double now = deviceTime is null ? Frames / (double)SoundMixer.Rate : Follow(deviceTime);
            // Two threads may look at the same time, and the later look must not get the earlier time.
            // Positive numbers keep their order when their bits are read as a whole number.
            long mine = BitConverter.DoubleToInt64Bits(now), seen = Volatile.Read(ref _latest);
            while (mine > seen)
            {
                long before = Interlocked.CompareExchange(ref _latest, mine, seen);
                if (before == seen) return now;
                seen = before;
            }
            return BitConverter.Int64BitsToDouble(seen);
        }
    }

    /// <summary>The device has asked for so many frames. Only its own thread calls this.</summary>
    public void Fill(int frames)
    {
        if (deviceTime is not null)
        {
            long stamp = deviceTime.GetTimestamp();
            double asked = _frames / (double)SoundMixer.Rate, shown = At(deviceTime, stamp);
            if (_frames == 0 || asked - shown > JumpSeconds) shown = asked;
            Interlocked.Increment(ref _version);
            _stamp = stamp;
            _seconds = shown;
            _speed = 1 + Math.Clamp((asked - shown) * 2, -0.5, 0.5);
            _limit = asked + frames / (double)SoundMixer.Rate + SlackSeconds;
            Interlocked.Increment(ref _version);
        }
        Volatile.Write(ref _frames, _frames + frames);
    }

    double Follow(TimeProvider time)
    {
        while (true)
        {
            int version = Volatile.Read(ref _version);
            double now = At(time, time.GetTimestamp());
            Interlocked.MemoryBarrier();
            if (version % 2 == 0 && version == Volatile.Read(ref _version)) return now;
        }
    }

    double At(TimeProvider time, long stamp) =>
        Math.Min(_seconds + Math.Max(0, time.GetElapsedTime(_stamp, stamp).TotalSeconds) * _speed, _limit);
}
