/*
 * Gives the words for the "content_id" field, which RtAllowlist checks against All. The check is
 * made per field, so "summon" can stand both here and in RtAction without the two being mixed up.
 */
namespace OutGame.Analytics;

/// <summary>The parts of the game.</summary>
public static class RtContent
{
    public const string Classic = "classic";
    public const string Campaign = "campaign";
    public const string Challenge = "challenge";
    public const string KeyDungeon = "key_dungeon";
    public const string GoldenGhoul = "golden_ghoul";
    public const string HiddenMine = "hidden_mine";
    public const string BorderBlockade = "border_blockade";
    public const string SeasonEvent = "season_event";
    public const string Summon = "summon";
    public const string Astra = "astra";
    public const string Equipment = "equipment";
    public const string Stone = "stone";
    public const string Character = "character";
    public const string Mail = "mail";
    public const string DailyQuest = "daily_quest";
    public const string Attendance = "attendance";
    public const string Shop = "shop";
    /// <summary>
    /// A listed word like the rest, so it passes Coerce unchanged. That keeps a part deliberately
    /// told as "other" apart from an unlisted one, which comes out as "unknown".
    /// </summary>
    public const string Other = "other";

    /// <summary>A part that is missing in this list is written as "unknown".</summary>
    public static IReadOnlyList<string> All { get; } =
    [
        Classic,
        Campaign,
        Challenge,
        KeyDungeon,
        GoldenGhoul,
        HiddenMine,
        BorderBlockade,
        SeasonEvent,
        Summon,
        Astra,
        Equipment,
        Stone,
        Character,
        Mail,
        DailyQuest,
        Attendance,
        Shop,
        Other,
    ];
}
