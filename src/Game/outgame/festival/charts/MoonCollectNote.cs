using System.Globalization;

/// <summary>One foe of a song. In a chart it is written as "12 Up", "14.5 Left fast" or "16 Down double".</summary>
public record struct MoonCollectNote
{
    /// <summary>The lane that it comes along, and the way to strike.</summary>
    public MoonCollectDirection direction;

    /// <summary>When it lands on the cell beside the hero.</summary>
    public float hitBeat;

    /// <summary>Two cells a beat.</summary>
    public bool fastApproach;

    /// <summary>Needs two strikes. It counts only in a chart with <c>authoredEnemyRoles</c>.</summary>
    public bool doubleHit;

    /// <summary>Of the second strike; 0 is half a beat after the first.</summary>
    public float followupBeat;

    /// <summary>Has to be struck from both sides. Decided anew for each play.</summary>
    public bool oppositeHit;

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
            $"expected a beat and a lane such as \"12 Up\", then \"fast\" or \"double\" with the beat of its "
                + $"second strike, found \"{text}\""
        );
}
