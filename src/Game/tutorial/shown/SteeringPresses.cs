using Engine;

/// <summary>
/// Remembers in which directions the player has steered, by keys or by touch, even while time stands still and the hero
/// doesn't react.
/// </summary>
sealed class SteeringPresses : IDisposable
{
    readonly HashSet<Direction> _begun = [],
        _ended = [];
    readonly SteeredWays _steered = Game.Own<SteeredWays>();
    readonly bool _hearsInPopups;

    /// <param name="hearsInPopups">
    /// Also remembers what is pressed while a popup pauses the game. Most of that is meant for the popup.
    /// </param>
    public SteeringPresses(bool hearsInPopups = false)
    {
        _hearsInPopups = hearsInPopups;
        _steered.Begun += Press;
        _steered.Ended += LetGo;
    }

    bool Hears => _hearsInPopups || !GameManager.Instance.onPopupOpen;

    public bool HasBegun(params ReadOnlySpan<Direction> ways) => Has(_begun, ways);

    public bool HasEnded(params ReadOnlySpan<Direction> ways) => Has(_ended, ways);

    public void Forget()
    {
        _begun.Clear();
        _ended.Clear();
    }

    public void Dispose()
    {
        _steered.Begun -= Press;
        _steered.Ended -= LetGo;
    }

    static bool Has(HashSet<Direction> known, ReadOnlySpan<Direction> ways)
    {
        foreach (Direction way in ways)
            if (known.Contains(way))
                return true;
        return false;
    }

    void Press(Direction way)
    {
        if (Hears)
            _begun.Add(way);
    }

    /// <summary>A press that has begun before the popup came also ends behind it.</summary>
    void LetGo(Direction way)
    {
        if (Hears || _begun.Contains(way))
            _ended.Add(way);
    }
}
