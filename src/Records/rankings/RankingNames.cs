/// <summary>
/// The rankings, as game and server call them. For a new one, each says what it has to know: `RankedBoard` how its
/// scores are shown, and `LastingBoard` where they come from.
/// </summary>
public static class RankingNames
{
    public const string Challenge = "challenge_mode",
        Power = "combat_power",
        Feats = "achievement_score",
        Raid = "border_blockade";

    public static readonly IReadOnlyList<string> All = [Challenge, Power, Feats, Raid];
}
