/// <summary>Names of notes: a letter, # or b, an octave. C4 is number 60, A4 sounds at 440 Hz.</summary>
static class Note
{
    const string Steps = "c d ef g a b";

    public static double Frequency(double note) => 440 * Math.Pow(2, (note - 69) / 12);

    public static bool TryRead(string word, out int note)
    {
        note = 0;
        if (!TryReadStep(word, out int step, out int used) || used != word.Length - 1 || !char.IsAsciiDigit(word[used]))
            return false;
        note = 12 * (word[used] - '0' + 1) + step;
        return true;
    }

    /// <summary>The half tones above C, which may be -1 or 12 with a sign, and how many letters were read.</summary>
    public static bool TryReadStep(ReadOnlySpan<char> word, out int step, out int used)
    {
        step = word.IsEmpty || word[0] == ' ' ? -1 : Steps.IndexOf(char.ToLowerInvariant(word[0]));
        used = 1;
        if (step < 0)
            return false;
        if (word.Length > 1 && word[1] is '#' or 'b')
        {
            step += word[1] == '#' ? 1 : -1;
            used++;
        }
        return true;
    }
}
