using System.Globalization;
using Engine;

/// <summary>Writes the title and the season of a pass.</summary>
static class PassWords
{
    const string MinePass = "MinePass_Format",
        Chapter = "UI_Sweep_Chapter_Format";

    public static void ShowTitle(Text text, string titleStringId, string title, string passId, string iapProductId)
    {
        if (titleStringId == MinePass)
            text.Show(MinePass, NumberAtEnd(iapProductId, passId));
        else if (titleStringId.Length > 0)
            text.Show(titleStringId);
        else
            text.Value = title;
    }

    public static void ShowSeason(
        Text text,
        string progressionMode,
        string passId,
        string campaignChapterId,
        string seasonStringId
    )
    {
        if (campaignChapterId.Length > 0 || PassKind.Of(progressionMode, passId).HasStages)
            text.Show(Chapter, ChallengeChapterTitleUi.GetChapterNumber(campaignChapterId));
        else if (seasonStringId.Length > 0)
            text.Show(seasonStringId);
        else
            text.Value = "";
    }

    /// <summary>The number at the end of the first name that has one.</summary>
    static int NumberAtEnd(params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
            if (
                int.TryParse(
                    name[name.AsSpan().TrimEnd("0123456789").Length..],
                    NumberStyles.None,
                    CultureInfo.InvariantCulture,
                    out int number
                )
                && number > 0
            )
                return number;
        return 1;
    }
}
