/// <summary>
/// Turns the bars of one part into notes. A word may go on from the note before, even if that stands in another bar.
/// </summary>
/// <param name="higher">How many half tones higher the section is played.</param>
/// <param name="notes">All notes of the track so far. Those that are read here come behind them.</param>
sealed class BarReader(Part part, int higher, int beatsPerBar, List<Played> notes)
{
    /// <summary>The last tone that was written as a note.</summary>
    int? _last;

    /// <summary>The first of the notes that sound now, by its place in all notes; null in a pause.</summary>
    int? _held;

    /// <param name="chords">They share the bar evenly, as its words do.</param>
    /// <param name="start">The beat of the track on which the bar begins.</param>
    public void Read(string text, Chord[] chords, double start)
    {
        string[] words =
            text.Contains(' ') || text.Any(letter => !"0123456789xXo.-".Contains(letter))
                ? text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
                : [.. text.Select(letter => letter.ToString())];
        double length = (double)beatsPerBar / words.Length;
        for (int i = 0; i < words.Length; i++)
            switch (words[i])
            {
                case "-":
                    for (int n = _held ?? notes.Count; n < notes.Count; n++)
                        notes[n] = notes[n] with { Beats = notes[n].Beats + length };
                    break;
                case ".":
                    _held = null;
                    break;
                case var word:
                    _held = notes.Count;
                    double at = start + i * length,
                        strength = Weight(isFirst: i == 0, at) * Stroke(word);
                    foreach (int tone in Tones(word, chords[i * chords.Length / words.Length]))
                        notes.Add(new Played(part, at, length, tone + higher, strength));
                    break;
            }
    }

    /// <summary>The first beat of a bar is the heaviest, what lies between beats the lightest.</summary>
    static double Weight(bool isFirst, double at)
    {
        if (isFirst)
            return 1;
        return at % 1 < 0.01 ? 0.9 : 0.8;
    }

    static double Stroke(string word) =>
        word switch
        {
            "X" => 1.25,
            "o" => 0.5,
            _ => 1,
        };

    /// <summary>A stroke sounds the whole chord, a number one of its tones, and all else is a note.</summary>
    int[] Tones(string word, Chord chord)
    {
        if (word is "x" or "X" or "o")
            return part.isDrum ? [0] : [.. chord.Within(part.low)];
        if (part.isDrum)
            throw new FormatException($"A drum has x, X and o, and no \"{word}\".");
        if (int.TryParse(word, out int number))
            return [chord.Tone(part.low, number)];
        int tone = Pitch(word, _last ?? part.low + 6);
        _last = tone;
        return [tone];
    }

    /// <summary>A note without its octave is the nearest one to the note before.</summary>
    static int Pitch(string word, int last)
    {
        if (Note.TryRead(word, out int note))
            return note;
        if (!Note.TryReadStep(word, out int step, out int used) || used != word.Length)
            throw new FormatException($"\"{word}\" is no note.");
        int above = last + ((step - last) % 12 + 12) % 12;
        return above - last > 6 ? above - 12 : above;
    }
}
