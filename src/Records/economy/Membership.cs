/// <summary>What a player may have for a while or for ever, and how it is won.</summary>
public sealed class Membership
{
    // As they are sent.
    public const string AdRemoval = "ad_removal",
        Fullness = "membership_fullness",
        GoldenGoblin = "membership_golden_goblin",
        Mining = "membership_mining";

    /// <summary>Also the name of the letter that tells the player when he first wins it.</summary>
    public string id = "";

    /// <summary>The name of the product under which a store sells it.</summary>
    public string product = "";

    /// <summary>From the moment in which it is won or bought; 0 for ever.</summary>
    public int days;

    /// <summary>Everybody has it as long as nothing is sold for money.</summary>
    public bool isForAllWithoutStore;

    // A membership is won by clearing such a stage or a later one, or by reaching such a floor of the mine; 0 for
    // never.
    public int fromStage;
    public int fromMineFloor;

    /// <summary>Null for one that brings none.</summary>
    public DailyLetter? dailyLetter;
}
