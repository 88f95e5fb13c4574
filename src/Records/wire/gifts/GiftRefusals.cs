/// <summary>Why the server refuses the gift of a day. The game tells the player by these what is wrong.</summary>
public static class GiftRefusals
{
    public const string AlreadyTaken = "daily_gift_already_claimed",
        UnknownSeason = "daily_gift_unknown_season";

    /// <summary>Reads like a sentence, but older games know it by these very words.</summary>
    public const string NotToday = "not today";
}
