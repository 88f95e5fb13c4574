namespace Server;

/// <summary>What was kept of the account's blessings. Those from bosses follow from the kills.</summary>
sealed class KnownBlessings
{
    public List<int> unlocked = [],
        discovered = [];
}
