using System.Globalization;
using Engine;

/// <summary>What chapters of the challenge are called. Their numbers stand at the end of their ids.</summary>
public static class ChallengeChapterTitleUi
{
    static Texts Texts => Game.Of<Texts>();

    /// <summary>1 for the old one, and for an id without a number.</summary>
    public static int GetChapterNumber(string? chapterId)
    {
        string id = chapterId ?? "";
        string end = id[(id.LastIndexOf('_') + 1)..];
        return int.TryParse(end, NumberStyles.None, CultureInfo.InvariantCulture, out int number)
            ? Math.Max(1, number)
            : 1;
    }

    public static string Chapter(int number) => Texts.Format("UI_Sweep_Chapter_Format", Math.Max(1, number));

    public static string Of(string? chapterId) => Of(GetChapterNumber(chapterId), Texts.Get("UI_Mode_Challenge"));

    /// <summary>Which of the two comes first is up to the language.</summary>
    public static string Of(int number, string mode) => Texts.Format("modes.of_chapter", Chapter(number), mode);
}
