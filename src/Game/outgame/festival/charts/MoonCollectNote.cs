using System.Globalization;

/// <summary>One foe of a song. In a chart it is written as "12 Up", "14.5 Left fast" or "16 Down double".</summary>
public record struct MoonCollectNote
{
    /// <summary>The lane along which the foe comes, and the way to strike it.</summary>
    public MoonCollectDirection direction;

    /// <summary>The beat on which the foe lands beside the hero.</summary>
    public float hitBeat;

    /// <summary>The foe moves two cells a beat.</summary>
    public bool fastApproach;

    /// <summary>The foe needs two strikes. This counts only in a chart with <c>authoredEnemyRoles</c>.</summary>
    public bool doubleHit;

    /// <summary>The beat of the second strike; 0 is half a beat after the first.</summary>
    public float followupBeat;

    /// <summary>
    /// The foe comes from both sides at once, and both have to be struck. Not written in charts: each play decides it
    /// anew.
    /// </summary>
    public bool oppositeHit;

    /// <summary>Whether it is a foe like most, which can also be a heart instead.</summary>
    public readonly bool IsPlain => !fastApproach && !doubleHit && !oppositeHit;

    public static MoonCollectNote Parse(string text)
    {
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var note = new MoonCollectNote();
        if (
            words.Length < 2
            || !TryBeat(words[0], out note.hitBeat)
            || !char.IsLetter(words[1][0])
            || !Enum.TryParse(words[1], out note.direction)
        )
            throw Wrong(text);
        for (int i = 2; i < words.Length; i++)
            if (words[i] == "fast")
                note.fastApproach = true;
            else if (words[i] == "double")
                note.doubleHit = true;
            else if (words[i - 1] != "double" || !TryBeat(words[i], out note.followupBeat))
                throw Wrong(text);
        return note;
    }

    public override readonly string ToString() =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"{hitBeat} {direction}{(fastApproach ? " fast" : "")}{(doubleHit ? " double" : "")}"
                + $"{(followupBeat > 0 ? $" {followupBeat}" : "")}"
        );

    static bool TryBeat(string word, out float beat) =>
        float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out beat);

    static FormatException Wrong(string text) =>
        new(
            "expected a beat and a lane such as \"12 Up\", then \"fast\" or \"double\" with the beat of its "
                + $"second strike, found \"{text}\""
        );
}
