namespace Server;

/// <summary>
/// The blessings that are stored for an account. Those that bosses unlock aren't: they follow from the number of kills.
/// </summary>
sealed class KnownBlessings
{
    public List<int> unlocked = [],
        discovered = [];
}
