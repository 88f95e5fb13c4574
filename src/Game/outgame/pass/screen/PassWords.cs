/*
 * Picks the wording by which fields of the pass are filled and writes it into the given text. Both
 * methods try their cases in order, and the first that fits wins.
 */
using System.Globalization;
using Engine;
using static PassService;

/// <summary>Writes the title and the season of a pass.</summary>
static class PassWords
{
    const string MinePass = "MinePass_Format",
        Chapter = "UI_Sweep_Chapter_Format";

    public static void ShowTitle(Text text, BattlePass pass)
    {
        if (pass.titleStringId == MinePass)
            text.Show(MinePass, NumberAtEnd(pass.iapProductId, pass.passId));
        else if (pass.titleStringId.Length > 0)
            text.Show(pass.titleStringId);
        else
            text.Value = pass.title;
    }

    public static void ShowSeason(Text text, BattlePass pass)
    {
        // A pass with stages takes this branch even if its chapter id is empty, so its season
        // string is then ignored.
        if (pass.campaignChapterId.Length > 0 || PassKind.Of(pass).HasStages)
            text.Show(Chapter, ChallengeChapterTitleUi.GetChapterNumber(pass.campaignChapterId));
        else if (pass.seasonStringId.Length > 0)
            text.Show(pass.seasonStringId, Game.Of<Content>().Find<PassRules>(pass.passId)?.needed);
        else
            text.Value = "";
    }

    /// <summary>The number at the end of the first name that has one.</summary>
    static int NumberAtEnd(params ReadOnlySpan<string> names)
    {
        // Cutting off the trailing digits gives the index where they start: "pass_12" has 7
        // characters, 5 without digits, so "12" is parsed. A name with no digits, zero or an
        // overflowing number is passed over.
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
