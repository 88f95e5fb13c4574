/// <summary>A loop to which sounds are added. What still sounds at its end goes on at its beginning.</summary>
sealed class LoopMix(int length)
{
    /// <summary>How much of the hall is heard beside what plays in it.</summary>
    const float HallGain = 0.5f;

    /// <summary>How much farther the orchestra spreads between both ears than the score seats it.</summary>
    const float Width = 1.8f;

    /// <summary>
    /// How often the loop is brought to its loudness: rounding off the peaks makes it softer each time.
    /// </summary>
    const int MasterRounds = 3;

    readonly float[] _left = new float[length],
        _right = new float[length],
        _hallLeft = new float[length],
        _hallRight = new float[length];

    /// <param name="hall">How much of the sound goes into the hall, beside what is heard at once.</param>
    public void Add(float[] sound, double atSeconds, float toLeft, float toRight, float hall)
    {
        int start = (int)(atSeconds * Synthesiser.Rate);
        for (int i = 0; i < sound.Length; i++)
        {
            float sample = sound[i];
            int place = (start + i) % length;
            _left[place] += sample * toLeft;
            _right[place] += sample * toRight;
            _hallLeft[place] += sample * toLeft * hall;
            _hallRight[place] += sample * toRight * hall;
        }
    }

    /// <summary>Returns both channels, in their hall and as loud as wanted.</summary>
    public float[][] Finish(double hallSeconds, double decibels)
    {
        AddHall(hallSeconds);
        Widen();
        for (int round = 0; round < MasterRounds; round++)
        {
            float gain = (float)Loudness.Gain(decibels - Loudness.Mean(_left, _right));
            for (int i = 0; i < length; i++)
            {
                _left[i] = Mastering.Soften(_left[i] * gain);
                _right[i] = Mastering.Soften(_right[i] * gain);
            }
        }
        return [_left, _right];
    }

    void Widen()
    {
        for (int i = 0; i < length; i++)
        {
            float middle = (_left[i] + _right[i]) / 2,
                side = (_left[i] - _right[i]) / 2 * Width;
            _left[i] = middle + side;
            _right[i] = middle - side;
        }
    }

    void AddHall(double seconds)
    {
        // The hall is filled for a little longer than it is heard, so that nothing is cut off.
        const double WarmUp = 1.5;
        var room = new Room(seconds);
        // The first round only fills the hall with what the end of the loop leaves in it.
        for (int i = Math.Max(0, length - (int)(seconds * WarmUp * Synthesiser.Rate)); i < length; i++)
            room.Next(_hallLeft[i], _hallRight[i]);
        for (int i = 0; i < length; i++)
        {
            (float left, float right) = room.Next(_hallLeft[i], _hallRight[i]);
            _left[i] += left * HallGain;
            _right[i] += right * HallGain;
        }
    }
}
