using System.Numerics;

namespace Engine;

/// <summary>
/// Breaks letters into lines. Korean and English break between words, Chinese between any letters, and Japanese before
/// a new phrase: only one that is longer than the line is broken within.
/// </summary>
static class TextFlow
{
    const string NeverFirst =
            ")]}.,!?:;%…·」』】》）、。，！？：；～〜”’»ー々ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ",
        NeverLast = "([{「『【《（“‘«",
        EndOfClause = "、。，！？：；…",
        Particles = "はがをにでとのもへや";

    /// <summary>Nobody sees a smaller difference between two lines.</summary>
    const float EvenStep = 8;

    /// <summary>The size of the text. A word wider than the line is broken between its letters, and reported.</summary>
    /// <param name="isEven">
    /// Lines of a paragraph become about as long as each other, or a lone word would hang below them.
    /// </param>
    public static Vector2 Flow(
        List<TextLetter> letters,
        Vector2 scale,
        float width,
        float lineHeight,
        float emptySize,
        List<TextLine> into,
        out bool brokeWord,
        bool isEven = false
    )
    {
        into.Clear();
        brokeWord = false;
        bool hasPhrases = letters.Exists(static letter => IsHiragana(letter.Rune));
        for (int start = 0, end; start <= letters.Count; start = end + 1)
        {
            for (end = start; end < letters.Count && letters[end].Rune != '\n'; )
                end++;
            int first = into.Count;
            bool broke = Break(width, out int brokenPhrases);
            brokeWord |= broke;
            int lines = into.Count - first;
            if (!isEven || broke || lines == 1)
                continue;
            float tooNarrow = 0,
                wide = width;
            while (wide - tooNarrow > EvenStep)
            {
                float middle = (tooNarrow + wide) / 2;
                into.RemoveRange(first, into.Count - first);
                if (Break(middle, out int broken) || broken > brokenPhrases || into.Count - first > lines)
                    tooNarrow = middle;
                else
                    wide = middle;
            }
            into.RemoveRange(first, into.Count - first);
            Break(wide, out _);

            bool Break(float width, out int brokenPhrases) =>
                TextFlow.Break(
                    letters,
                    start,
                    end,
                    scale,
                    width,
                    lineHeight,
                    emptySize,
                    hasPhrases,
                    into,
                    out brokenPhrases
                );
        }
        Vector2 size = Vector2.Zero;
        foreach (TextLine line in into)
            size = new(Math.Max(size.X, line.Width), size.Y + line.Height);
        return size;
    }

    /// <summary>Whether a word had to be broken.</summary>
    static bool Break(
        List<TextLetter> letters,
        int start,
        int end,
        Vector2 scale,
        float width,
        float lineHeight,
        float emptySize,
        bool hasPhrases,
        List<TextLine> into,
        out int brokenPhrases
    )
    {
        brokenPhrases = 0;
        // Sums of widths differ in their last digits from the width that was measured before.
        float limit = width + 0.01f,
            x = 0;
        int gap = start,
            phrase = start;
        bool brokeWord = false;
        for (int i = start; i < end; i++)
        {
            TextLetter letter = letters[i];
            float wide = letter.Width(scale);
            if (x + wide > limit && i > start && !IsSpace(letter.Rune))
            {
                brokeWord |= gap <= start;
                if (hasPhrases && gap > start && phrase <= start)
                    brokenPhrases++;
                int cut =
                    phrase > start ? phrase
                    : gap > start ? gap
                    : i;
                into.Add(Line(letters, start, cut, scale, lineHeight, emptySize));
                (start, gap, phrase, x, i) = (cut, cut, cut, 0, cut - 1);
                continue;
            }
            x += wide;
            // Only a word that has room for its number keeps it.
            if (
                i + 1 < letters.Count
                && MayBreak(letter.Rune, letters[i + 1].Rune)
                && (gap <= start || !IsLastNumber(letters, i + 1))
            )
            {
                gap = i + 1;
                if (!hasPhrases || BeginsPhrase(i > start ? letters[i - 1].Rune : 0, letter.Rune, letters[i + 1].Rune))
                    phrase = gap;
            }
        }
        into.Add(Line(letters, start, end, scale, lineHeight, emptySize));
        return brokeWord;
    }

    public static TextLine Line(
        List<TextLetter> letters,
        int start,
        int end,
        Vector2 scale,
        float lineHeight,
        float emptySize
    )
    {
        while (end > start && IsSpace(letters[end - 1].Rune))
            end--;
        float width = 0,
            size = 0;
        for (int i = start; i < end; i++)
        {
            width += letters[i].Width(scale);
            size = Math.Max(size, letters[i].Size * scale.Y);
        }
        return new TextLine(start, end, width, (size > 0 ? size : emptySize) * lineHeight);
    }

    static bool IsSpace(int rune) => rune is ' ' or '\t' or 0x3000 or 0x200B;

    static bool MayBreak(int rune, int next)
    {
        if (IsSpace(next))
            return false;
        if (IsSpace(rune))
            return true;
        if (rune is '-' or '/')
            return !(next is >= '0' and <= '9');
        return (BreaksAnywhere(rune) || BreaksAnywhere(next)) && !Has(NeverLast, rune) && !Has(NeverFirst, next);
    }

    /// <summary>A Japanese one ends with particles and endings in hiragana, or with its clause.</summary>
    static bool BeginsPhrase(int before, int rune, int next) =>
        IsSpace(rune)
        || Has(EndOfClause, rune)
        || IsHiragana(rune)
            && !IsHiragana(next)
            // A single one may stand within a word: 贈り物.
            && (IsHiragana(before) || Has(Particles, rune));

    static bool IsHiragana(int rune) => rune is >= 0x3041 and <= 0x309F;

    /// <summary>It ends a sentence or the text, as in "from stage 1", and would stand alone on its line.</summary>
    static bool IsLastNumber(List<TextLetter> letters, int at)
    {
        const string Ends = ".,!?:;)…";
        int end = at;
        while (end < letters.Count && letters[end].Rune is >= '0' and <= '9')
            end++;
        if (end == at)
            return false;
        while (end < letters.Count && Has(Ends, letters[end].Rune))
            end++;
        return end == letters.Count || letters[end].Rune == '\n';
    }

    static bool BreaksAnywhere(int rune) =>
        rune is >= 0x3040 and <= 0x30FF or >= 0x3400 and <= 0x9FFF or >= 0x20000 and <= 0x3FFFF;

    static bool Has(string all, int rune) => rune <= char.MaxValue && all.Contains((char)rune);
}

/// <summary>Letters from Start up to, not including, End. Blanks at the end don't count.</summary>
readonly record struct TextLine(int Start, int End, float Width, float Height, bool IsCut = false);
