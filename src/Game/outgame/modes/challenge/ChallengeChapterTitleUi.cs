using System.Globalization;
using Engine;

/// <summary>
/// The titles of challenge chapters. An id ends with the number of its chapter, as in "challenge_002".
/// </summary>
public static class ChallengeChapterTitleUi
{
    static Texts Texts => Game.Of<Texts>();

    /// <summary>1 for the first chapter, and for an id without a number.</summary>
    public static int GetChapterNumber(string? chapterId)
    {
        string id = chapterId ?? "";
        string end = id[(id.LastIndexOf('_') + 1)..];
        return int.TryParse(end, NumberStyles.None, CultureInfo.InvariantCulture, out int number)
            ? Math.Max(1, number)
            : 1;
    }

    public static string Chapter(int number) => Texts.Format("UI_Sweep_Chapter_Format", number);

    public static string Of(string? chapterId) => Of(GetChapterNumber(chapterId), Texts.Get("UI_Mode_Challenge"));

    /// <summary>The language decides whether the chapter or the mode comes first.</summary>
    public static string Of(int number, string mode) => Texts.Format("modes.of_chapter", Chapter(number), mode);
}
