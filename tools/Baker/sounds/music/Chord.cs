/// <summary>A chord by its usual name, such as Am7, Bb, Dsus4 or C/E.</summary>
sealed class Chord
{
    static readonly Dictionary<string, int[]> _kinds = new()
    {
        [""] = [0, 4, 7],
        ["m"] = [0, 3, 7],
        ["7"] = [0, 4, 7, 10],
        ["m7"] = [0, 3, 7, 10],
        ["maj7"] = [0, 4, 7, 11],
        ["6"] = [0, 4, 7, 9],
        ["m6"] = [0, 3, 7, 9],
        ["sus4"] = [0, 5, 7],
        ["sus2"] = [0, 2, 7],
        ["add9"] = [0, 4, 7, 14],
        ["dim"] = [0, 3, 6],
        ["dim7"] = [0, 3, 6, 9],
        ["m7b5"] = [0, 3, 6, 10],
        ["aug"] = [0, 4, 8],
        ["5"] = [0, 7],
    };

    readonly int _root,
        _bass;
    readonly int[] _kind;

    public Chord(string name)
    {
        string[] sides = name.Split('/', 2);
        if (
            !Note.TryReadStep(sides[0], out _root, out int used)
            || !_kinds.TryGetValue(sides[0][used..], out int[]? kind)
        )
            throw new FormatException($"\"{name}\" is no chord that is known here.");
        _kind = kind;
        _bass = _root;
        if (sides.Length > 1 && (!Note.TryReadStep(sides[1], out _bass, out used) || used != sides[1].Length))
            throw new FormatException($"\"{sides[1]}\" in \"{name}\" is no note.");
    }

    /// <summary>
    /// The whole chord within the octave above a note, so that following chords lie close to each other.
    /// </summary>
    public IEnumerable<int> Within(int low) => _kind.Select(step => Above(low, _root + step));

    /// <summary>
    /// One of the chord's tones, counted upwards: 1 is the bass, 2 the next one above, 0 the one below.
    /// </summary>
    public int Tone(int low, int number)
    {
        int bass = Above(low, _bass);
        int[] tones = [.. _kind.Select(step => Above(bass, _root + step)).Append(bass).Distinct().Order()];
        int index = number - 1,
            octave = (int)Math.Floor((double)index / tones.Length);
        return tones[index - octave * tones.Length] + 12 * octave;
    }

    static int Above(int low, int note) => low + ((note - low) % 12 + 12) % 12;
}
