/*
 * Parses the text of a track and lays it out as one list of notes, timed in beats from the start.
 * The constructor does it all: it reads the head (tempo, parts, order) until the first section
 * opens, then gathers the bars of each section as plain text, and at last plays the sections in
 * their order. Only then are chords and bars understood, by Chord and BarReader. The field _line
 * follows the line at work throughout, because the constructor puts it before the message of any
 * FormatException.
 */
using System.Globalization;

/// <summary>One player of a track: his instrument, and where he sits.</summary>
sealed class Part
{
    public required string instrument;

    /// <summary>Drums have strokes in place of notes, and the pitches of their recipe are as written.</summary>
    public bool isDrum;
    /// <summary>
    /// The Sequencer turns pan into an angle: -1 is only left, 0 the middle, 1 only right. An echo
    /// of 0 means none.
    /// </summary>
    public double gain = 1,
        pan,
        room = 0.2,
        echo;

    /// <summary>The note above which chords and their tones lie.</summary>
    public int low = 60;
}

/// <summary>One note of a track. Times are in beats.</summary>
readonly record struct Played(Part Part, double Start, double Beats, int Pitch, double Strength);

/// <summary>A track as a musician writes it. The file content/music/README.md tells how.</summary>
sealed class Score
{
    sealed class Section
    {
        /// <summary>
        /// Bars by the name of their part, or "chords". Each bar keeps its line, since it is
        /// understood long after it was read.
        /// </summary>
        public readonly Dictionary<string, List<(string Text, int Line)>> lines = [];
    }

    readonly Dictionary<string, Part> _parts = [];
    readonly Dictionary<string, Section> _sections = [];

    /// <summary>The lines that the open section has of its own, not from the one that it is like.</summary>
    readonly HashSet<string> _own = [];
    string[] _order = [],
        _leaders = [];

    /// <summary>The line that is read, and the one with the order.</summary>
    int _line,
        _orderLine = 1;

    /// <summary>
    /// The tempo has no default: it stays 0 until the head sets it, and the constructor refuses
    /// that. Swing is the share of a beat that its first half takes: with 0.6 the Sequencer moves
    /// beat 2.5 to 2.6.
    /// </summary>
    public double tempo,
        loudness = -23,
        roomSeconds = 1.6,
        swing = 0.5;
    public int beatsPerBar = 4;
    /// <summary>
    /// Where the next section starts, and in the end the length of the whole track.
    /// </summary>
    public double beats;
    /// <summary>
    /// In the order in which sections and parts are played, so not sorted by start.
    /// </summary>
    public readonly List<Played> notes = [];

    public Score(string[] lines)
    {
        try
        {
            Section? section = null;
            for (_line = 1; _line <= lines.Length; _line++)
            {
                // A remark has a blank before its #, a sharp note hasn't.
                string line = $" {lines[_line - 1]}".Split(" #")[0].Trim();
                if (line == "")
                    continue;
                // "[B=A]" opens B as a section like A, "[B]" opens an empty one. Every later line
                // belongs to it until the next bracket.
                if (line[0] == '[')
                    section = Open(line.Trim('[', ']').Split('=', StringSplitOptions.TrimEntries));
                else if (section is null)
                    ReadHead(line.Split(' ', StringSplitOptions.RemoveEmptyEntries));
                else
                    ReadBars(section, line);
            }
            _line = _orderLine;
            // Checked only now, since the lead line may stand before the parts it names.
            if (Array.Find(_leaders, name => !_parts.ContainsKey(name)) is { } stranger)
                throw new FormatException($"Nobody is called \"{stranger}\".");
            if (tempo <= 0 || _order.Length == 0)
                throw new FormatException("A track needs its tempo and its order.");
            // The order stands in the head, before the sections it names, so nothing can be played
            // until all lines are read.
            foreach (string word in _order)
                Play(word);
        }
        catch (FormatException wrong)
        {
            throw new FormatException($"line {_line}: {wrong.Message}");
        }
    }

    /// <summary>What the parts play that lead the foes of a song.</summary>
    public IEnumerable<Played> Led => notes.Where(note => _leaders.Any(name => _parts[name] == note.Part));

    /// <summary>
    /// The section named behind the = must stand further up. Its lists of bars are shared, not
    /// copied; ReadBars must therefore put a new list in place before it adds anything.
    /// </summary>
    Section Open(string[] names)
    {
        var section = new Section();
        // A section may be like another one, but for the lines that follow.
        if (names.Length > 1)
            foreach ((string part, var bars) in Find(names[1]).lines)
                section.lines[part] = bars;
        _sections[names[0]] = section;
        _own.Clear();
        return section;
    }

    /// <summary>
    /// A name without any | leaves the part with no bars, and Play skips it. So a lone "bass" in
    /// [B=A] silences the bass that A has.
    /// </summary>
    void ReadBars(Section section, string line)
    {
        int bar = line.IndexOf('|');
        string name = bar < 0 ? line : line[..bar].Trim();
        if (name != "chords" && !_parts.ContainsKey(name))
            throw new FormatException($"Nobody is called \"{name}\".");
        // The first line of a part in this section replaces what was inherited; further ones
        // continue it.
        if (_own.Add(name))
            section.lines[name] = [];
        // The closing | is trimmed first, or it would count as one more, empty bar: "bass | x | y
        // |" gives two bars. Empty bars at the end go with it.
        if (bar >= 0)
            section
                .lines[name]
                .AddRange(line[(bar + 1)..].TrimEnd('|', ' ').Split('|').Select(text => (text.Trim(), _line)));
    }

    void ReadHead(string[] words)
    {
        switch (words)
        {
            case ["tempo", var number]:
                tempo = Number(number);
                break;
            case ["beats", var number]:
                beatsPerBar = Whole(number);
                break;
            case ["swing", var number]:
                swing = Number(number);
                break;
            case ["room", var number]:
                roomSeconds = Number(number);
                break;
            case ["loudness", var number]:
                loudness = Number(number);
                break;
            case ["order", .. var sections]:
                (_order, _orderLine) = (sections, _line);
                break;
            case ["lead", .. var parts]:
                _leaders = parts;
                break;
            // Such as "part tune flute gain=0.5 pan=-0.3": kind, name, instrument, then any
            // settings. With fewer than three words it falls through to the error.
            case ["part" or "drum", var name, _, ..]:
                _parts[name] = ReadPart(words);
                break;
            default:
                throw new FormatException($"\"{string.Join(' ', words)}\" means nothing here.");
        }
    }

    static Part ReadPart(string[] words)
    {
        var part = new Part { instrument = words[2], isDrum = words[0] == "drum" };
        foreach (string word in words[3..])
        {
            string[] pair = word.Split('=');
            if (pair.Length != 2)
                throw new FormatException($"\"{word}\" should be a name and a value, such as gain=0.5.");
            switch (pair[0])
            {
                case "gain":
                    part.gain = Number(pair[1]);
                    break;
                case "pan":
                    part.pan = Number(pair[1]);
                    break;
                case "room":
                    part.room = Number(pair[1]);
                    break;
                case "echo":
                    part.echo = Number(pair[1]);
                    break;
                // A note that can't be read ends in the default case, with the same message as an
                // unknown setting.
                case "low" when Note.TryRead(pair[1], out int low):
                    part.low = low;
                    break;
                default:
                    throw new FormatException($"\"{word}\" means nothing here.");
            }
        }
        return part;
    }

    /// <summary>A word of the order: a section, and how many half tones higher: "A" or "A+2".</summary>
    void Play(string word)
    {
        // The section played before has left _line at one of its bars.
        _line = _orderLine;
        int plus = word.IndexOf('+');
        // "A+2" gives 2, plain "A" gives 0. Whole refuses 0 and signs, so "A+0" is an error and a
        // section can't be lowered.
        int higher = plus < 0 ? 0 : Whole(word[(plus + 1)..]);
        Section section = Find(plus < 0 ? word : word[..plus]);
        if (!section.lines.TryGetValue("chords", out var chordBars))
            throw new FormatException($"Section {word} has no chords.");
        // All chords are read before any part, because each part needs the chords of its bar. They
        // also set how many bars the section has.
        Chord[][] chords = [.. chordBars.Select(ReadChords)];
        foreach ((string name, var bars) in section.lines)
        {
            if (name == "chords" || bars.Count == 0)
                continue;
            _line = bars[0].Line;
            // A short line is repeated, so a rhythm is written once.
            if (chordBars.Count % bars.Count != 0)
                throw new FormatException($"{name} has {bars.Count} bars, but there are {chordBars.Count} of chords.");
            var part = new BarReader(_parts[name], higher, beatsPerBar, notes);
            // With 4 bars of chords and 2 of a part, the part's bars go 0, 1, 0, 1. The check
            // above also refuses a part that is longer than the chords.
            for (int bar = 0; bar < chordBars.Count; bar++)
            {
                _line = bars[bar % bars.Count].Line;
                part.Read(bars[bar % bars.Count].Text, chords[bar], beats + bar * beatsPerBar);
            }
        }
        // Moved on only after the last part, so that all parts of a section start together. Four
        // bars of 4 beats take it from 0 to 16.
        beats += chordBars.Count * beatsPerBar;
    }

    Chord[] ReadChords((string Text, int Line) bar)
    {
        _line = bar.Line;
        return bar.Text.Length > 0
            ? [.. bar.Text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(name => new Chord(name))]
            : throw new FormatException("Each bar needs a chord.");
    }

    Section Find(string name) =>
        _sections.TryGetValue(name, out Section? section)
            ? section
            : throw new FormatException($"There is no section \"{name}\".");

    /// <summary>
    /// NumberStyles.None takes digits alone: no sign, blank or point.
    /// </summary>
    static int Whole(string word) =>
        int.TryParse(word, NumberStyles.None, CultureInfo.InvariantCulture, out int number) && number > 0
            ? number
            : throw new FormatException($"\"{word}\" is no whole number above 0.");

    /// <summary>
    /// The invariant culture reads "0.5" alike on every machine. Negative numbers pass, as pan and
    /// loudness need them.
    /// </summary>
    static double Number(string word) =>
        double.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out double number)
            ? number
            : throw new FormatException($"\"{word}\" is no number.");
}
