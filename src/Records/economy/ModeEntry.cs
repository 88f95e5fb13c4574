/// <summary>What it costs to enter a special mode.</summary>
public sealed class ModeEntry
{
    public const int HighestMultiplier = 4,
        KeysBeforeAdvertisement = 3,
        KeysAfterAdvertisement = 4;

    public GameModeType mode;

    /// <summary>The kind of key, by the name that the game sends.</summary>
    public string key = "";

    /// <summary>How many keys an entry with the simple reward costs.</summary>
    public int keys = 1;

    /// <summary>Today's advertisement opens it without a key, or makes its highest reward cheaper.</summary>
    public bool hasAdvertisement;

    /// <summary>
    /// How many times the price. Multipliers above the highest cost what that one does; none of them can be entered.
    /// </summary>
    /// <param name="isAdvertisementSpent">Today's has been had already, so it makes nothing cheaper any more.</param>
    public static int TimesThePrice(int rewardMultiplier, bool isAdvertisementSpent) =>
        rewardMultiplier < HighestMultiplier ? Math.Max(1, rewardMultiplier)
        : isAdvertisementSpent ? KeysAfterAdvertisement
        : KeysBeforeAdvertisement;

    /// <summary>All that a player needs to be paid so many times the reward.</summary>
    public static IReadOnlyList<string> MembershipsFor(int rewardMultiplier) =>
        rewardMultiplier < 2 ? []
        : rewardMultiplier < HighestMultiplier ? [Membership.GoldenGoblin]
        : [Membership.GoldenGoblin, Membership.AdRemoval];
}
