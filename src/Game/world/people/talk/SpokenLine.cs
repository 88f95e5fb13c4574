using Engine;

/// <summary>Something that somebody may say.</summary>
public sealed class SpokenLine
{
    public required TextRecord text;

    /// <summary>What must be true of the player, each such as "3", "3-5" or "3+".</summary>
    public Dictionary<GuestFact, WholeNumbers> when = [];

    /// <summary>Where it is said; empty for everywhere.</summary>
    public List<StageType> places = [];

    /// <summary>Whether it names the boss to whom the player has fallen.</summary>
    public bool NamesBoss => text.en.Contains("{0}", StringComparison.Ordinal);

    public bool IsForAll => when.Count == 0 && places.Count == 0;

    public bool Fits(Guest guest)
    {
        if (places.Count > 0 && !places.Contains(Guest.Place))
            return false;
        foreach ((GuestFact fact, WholeNumbers numbers) in when)
            if (!numbers.Contain(guest.Know(fact)))
                return false;
        return true;
    }
}
