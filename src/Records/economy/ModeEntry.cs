/// <summary>What it costs to enter a special mode.</summary>
public sealed class ModeEntry
{
    public const int HighestMultiplier = 4,
        KeysWithAdvertisement = 3,
        KeysWithoutAdvertisement = 4;

    public GameModeType mode;

    /// <summary>By the name that the game sends.</summary>
    public string key = "";

    /// <summary>For the simple reward.</summary>
    public int keys = 1;

    /// <summary>Today's advertisement opens it without a key, or makes its highest reward cheaper.</summary>
    public bool hasAdvertisement;

    /// <summary>
    /// How many times the price. Multipliers above the highest cost what that one does; none of them can be entered.
    /// </summary>
    public static int TimesThePrice(int rewardMultiplier, bool isAdvertisementUsed) =>
        rewardMultiplier < HighestMultiplier ? Math.Max(1, rewardMultiplier)
        : isAdvertisementUsed ? KeysWithoutAdvertisement
        : KeysWithAdvertisement;
}

/// <summary>A floor of the old classic challenge that pays whoever has beaten its boss, once for each level.</summary>
public sealed class ClassicCheckpoint
{
    /// <summary>Counted from 1 through the whole run.</summary>
    public int floor;
    public int starGems;
}
