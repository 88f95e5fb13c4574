namespace Server;

/// <summary>The blessings that are written down. Those from bosses follow from the kills.</summary>
sealed class KnownBlessings
{
    public List<int> unlocked = [],
        discovered = [];
}
