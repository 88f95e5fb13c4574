using System.Numerics;

namespace Engine;

/// <summary>
/// Breaks letters into lines. Korean and English break between words, Chinese between any letters, and Japanese before
/// a new phrase: only one that is longer than the line is broken within.
/// </summary>
/// <param name="size">How large letters are written that no mark makes larger or smaller.</param>
/// <param name="breadth">How wide they are written, as a share of what their font has.</param>
readonly struct TextFlow(List<TextLetter> letters, TextLook look, float size, float breadth = 1)
{
    /// <summary>Sums of widths differ in their last digits.</summary>
    public const float Rounding = 0.01f;

    const string NeverFirst =
            ")]}.,!?:;%…·」』】》）、。，！？：；～〜”’»ー々ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ",
        NeverLast = "([{「『【《（“‘«",
        EndOfClause = "、。，！？：；…",
        Particles = "はがをにでとのもへや";

    /// <summary>Nobody sees a smaller difference between two lines.</summary>
    const float EvenStep = 8;

    public float Size => size;

    /// <summary>From letters as their look has them to letters as they are written here.</summary>
    public Vector2 Scale { get; } = new Vector2(breadth, 1) * (size / look.size);

    /// <summary>
    /// The size of the text, and whether a word is wider than the line: it is broken between its letters.
    /// </summary>
    /// <param name="isEven">
    /// Lines of a paragraph become about as long as each other, or a lone word would hang below them.
    /// </param>
    public (Vector2 Size, bool BreaksWord) Fill(float width, List<TextLine> lines, bool isEven = false)
    {
        if (!look.wraps)
            width = float.PositiveInfinity;
        lines.Clear();
        bool breaksWord = false;
        for (int start = 0, end; start <= letters.Count; start = end + 1)
        {
            end = start;
            while (end < letters.Count && letters[end].Rune != '\n')
                end++;
            int before = lines.Count;
            (bool breaksHere, int brokenPhrases) = AddParagraph(start, end, width, lines);
            breaksWord |= breaksHere;
            if (isEven && !breaksHere && lines.Count > before + 1)
                MakeEven(start, end, width, lines, before, brokenPhrases);
        }
        Vector2 all = Vector2.Zero;
        foreach (TextLine line in lines)
            all = new(Math.Max(all.X, line.Width), all.Y + line.Height);
        return (all, breaksWord);
    }

    /// <summary>Letters from start up to, not including, end. Blanks at the end don't count.</summary>
    public TextLine Line(int start, int end)
    {
        while (end > start && IsSpace(letters[end - 1].Rune))
            end--;
        float width = 0,
            highest = 0;
        for (int i = start; i < end; i++)
        {
            width += letters[i].Width(Scale);
            highest = Math.Max(highest, letters[i].Size * Scale.Y);
        }
        return new TextLine(start, end, width, (highest > 0 ? highest : size) * look.lineHeight);
    }

    /// <summary>
    /// Finds the narrowest width in which the last paragraph has no more lines and broken phrases than now.
    /// </summary>
    /// <param name="before">The number of lines above the paragraph.</param>
    void MakeEven(int start, int end, float width, List<TextLine> lines, int before, int mostBroken)
    {
        int most = lines.Count;
        float tooNarrow = 0;
        while (width - tooNarrow > EvenStep)
        {
            float middle = (tooNarrow + width) / 2;
            lines.RemoveRange(before, lines.Count - before);
            (bool breaksWord, int brokenPhrases) = AddParagraph(start, end, middle, lines);
            if (breaksWord || brokenPhrases > mostBroken || lines.Count > most)
                tooNarrow = middle;
            else
                width = middle;
        }
        lines.RemoveRange(before, lines.Count - before);
        AddParagraph(start, end, width, lines);
    }

    /// <returns>Whether a word had to be broken, and how many phrases.</returns>
    (bool BreaksWord, int BrokenPhrases) AddParagraph(int start, int end, float width, List<TextLine> lines)
    {
        bool hasPhrases = letters.Exists(static letter => IsHiragana(letter.Rune)),
            breaksWord = false;
        int brokenPhrases = 0,
            from = start;
        while (FirstBreak(from, end, width, hasPhrases) is { } found)
        {
            breaksWord |= found.Splits == Split.Word;
            if (found.Splits == Split.Phrase)
                brokenPhrases++;
            lines.Add(Line(from, found.At));
            from = found.At;
        }
        lines.Add(Line(from, end));
        return (breaksWord, brokenPhrases);
    }

    /// <summary>Where the line that begins there must end. Null when all up to the end fits.</summary>
    (int At, Split Splits)? FirstBreak(int start, int end, float width, bool hasPhrases)
    {
        float limit = width + Rounding,
            x = 0;
        // The last places so far where the line may end, and where it ends best: between two phrases.
        int? gap = null,
            phrase = null;
        for (int i = start; i < end; i++)
        {
            TextLetter letter = letters[i];
            float wide = letter.Width(Scale);
            bool runsOver = x + wide > limit && i > start && !IsSpace(letter.Rune);
            if (runsOver)
                return phrase is { } next ? (next, Split.Nothing)
                    : gap is { } between ? (between, Split.Phrase)
                    : (i, Split.Word);
            x += wide;
            // A word keeps the number behind it on its line, as long as that leaves another place to break.
            if (i + 1 == letters.Count || !MayBreakBefore(i + 1) || (gap is not null && IsLastNumber(i + 1)))
                continue;
            gap = i + 1;
            int before = i > start ? letters[i - 1].Rune : 0;
            if (!hasPhrases || BeginsPhrase(before, letter.Rune, letters[i + 1].Rune))
                phrase = gap;
        }
        return null;
    }

    bool MayBreakBefore(int at)
    {
        int rune = letters[at - 1].Rune,
            next = letters[at].Rune;
        if (IsSpace(next))
            return false;
        if (IsSpace(rune))
            return true;
        if (rune is '-' or '/')
            return !IsDigit(next) && !(rune == '-' && IsShortPart(at));
        return (BreaksAnywhere(rune) || BreaksAnywhere(next)) && !Has(NeverLast, rune) && !Has(NeverFirst, next);
    }

    /// <summary>Nobody breaks a word before an ending such as that of the Russian "кто-то".</summary>
    bool IsShortPart(int at)
    {
        const int Short = 3;
        int end = at;
        while (end < letters.Count && letters[end].Rune is <= char.MaxValue and var rune && char.IsLetter((char)rune))
            end++;
        return end - at <= Short;
    }

    /// <summary>A Japanese phrase ends with particles and endings in hiragana, or with its clause.</summary>
    static bool BeginsPhrase(int before, int rune, int next) =>
        IsSpace(rune)
        || Has(EndOfClause, rune)
        // A single one may stand within a word: 贈り物.
        || (IsHiragana(rune) && !IsHiragana(next) && (IsHiragana(before) || Has(Particles, rune)));

    /// <summary>
    /// The number ends a sentence or the text, as in "from stage 1", and would stand alone on its line.
    /// </summary>
    bool IsLastNumber(int at)
    {
        const string Ends = ".,!?:;)…";
        int end = at;
        while (end < letters.Count && IsDigit(letters[end].Rune))
            end++;
        if (end == at)
            return false;
        while (end < letters.Count && Has(Ends, letters[end].Rune))
            end++;
        return end == letters.Count || letters[end].Rune == '\n';
    }

    static bool IsSpace(int rune) => rune is ' ' or '\t' or 0x3000 or 0x200B;

    static bool IsHiragana(int rune) => rune is >= 0x3041 and <= 0x309F;

    static bool IsDigit(int rune) => rune is >= '0' and <= '9';

    static bool BreaksAnywhere(int rune) =>
        rune is >= 0x3040 and <= 0x30FF or >= 0x3400 and <= 0x9FFF or >= 0x20000 and <= 0x3FFFF;

    static bool Has(string all, int rune) => rune <= char.MaxValue && all.Contains((char)rune);

    /// <summary>What the end of a line takes apart.</summary>
    enum Split
    {
        Nothing,
        Phrase,
        Word,
    }
}

/// <summary>Letters from Start up to, not including, End.</summary>
/// <param name="IsCut">Dots stand for what is missing behind it.</param>
readonly record struct TextLine(int Start, int End, float Width, float Height, bool IsCut = false);
