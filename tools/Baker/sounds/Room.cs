/// <summary>The walls around a sound: eight echoes that feed each other.</summary>
sealed class Room
{
    /// <summary>Samples until each echo comes back. They share no factor, or some tones would ring.</summary>
    static readonly int[] _lengths = [1109, 1327, 1559, 1789, 1999, 2221, 2423, 2647];

    /// <summary>High tones die first, as in a room with people in it. At 1 all would live as long.</summary>
    const float Brightness = 0.55f;

    /// <summary>
    /// Each echo loses this part of their sum, which mixes all without making any louder.
    /// </summary>
    static readonly float _mixing = 2f / _lengths.Length;

    readonly float[][] _lines = [.. _lengths.Select(length => new float[length])];
    readonly float[] _gains,
        _dull = new float[_lengths.Length],
        _out = new float[_lengths.Length];
    readonly int[] _places = new int[_lengths.Length];

    public Room(double seconds) =>
        _gains = [.. _lengths.Select(length => (float)Math.Pow(10, -3.0 * length / Synthesiser.Rate / seconds))];

    public (float Left, float Right) Next(float left, float right)
    {
        float sum = 0;
        for (int i = 0; i < _lengths.Length; i++)
        {
            _dull[i] += Brightness * (_lines[i][_places[i]] - _dull[i]);
            _out[i] = _dull[i] * _gains[i];
            sum += _out[i];
        }
        for (int i = 0; i < _lengths.Length; i++)
        {
            _lines[i][_places[i]] = _out[i] - sum * _mixing + (i % 2 == 0 ? left : right);
            _places[i] = (_places[i] + 1) % _lengths[i];
        }
        // One of four is subtracted, or what all of them share would stand out.
        return (_out[0] + _out[2] - _out[4] + _out[6], _out[1] - _out[3] + _out[5] + _out[7]);
    }

    public static float[] Around(float[] sound, double seconds, float wet)
    {
        var room = new Room(seconds);
        var all = new float[sound.Length + (int)(seconds * Synthesiser.Rate)];
        for (int i = 0; i < all.Length; i++)
        {
            float dry = i < sound.Length ? sound[i] : 0;
            (float left, float right) = room.Next(dry, dry);
            all[i] = dry + wet * 0.5f * (left + right);
        }
        return all;
    }
}
