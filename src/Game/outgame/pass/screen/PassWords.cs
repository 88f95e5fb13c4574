using System.Globalization;
using Engine;
using static PassService;

/// <summary>Writes the title and the season of a pass, and the numbers of its levels.</summary>
static class PassWords
{
    const string MinePass = "MinePass_Format",
        Chapter = "UI_Sweep_Chapter_Format";

    /// <summary>The picture of crystal stones, for which pieces of equipment are drawn.</summary>
    public static Picture? DrawnIcon =>
        // Every id has an item.
        DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.CrystalStone)!.itemIcon;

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
        if (campaignChapterId.Length > 0 || IsStageClearPass(progressionMode, passId))
            text.Show(Chapter, ChallengeChapterTitleUi.GetChapterNumber(campaignChapterId));
        else if (seasonStringId.Length > 0)
            text.Show(seasonStringId);
        else
            text.Value = "";
    }

    /// <summary>
    /// The number on the sign of a level: its own, or how much has to be counted until it is reached.
    /// </summary>
    public static int SignOf(BattlePassDetail pass, int tier) =>
        IsCounted(pass) ? GetCumulativeRequiredForTier(pass, tier) : tier;

    /// <summary>
    /// Whether the signs of the levels show a count: of draws, or of floors. All other passes have numbered levels.
    /// </summary>
    public static bool IsCounted(BattlePassDetail pass) => KindOf(pass) is PassKind.Draws or PassKind.MineFloors;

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
