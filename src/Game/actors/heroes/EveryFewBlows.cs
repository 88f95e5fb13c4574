/// <summary>
/// Counts the blows of a hero who gains something with every few of them, such as an extra attack. Karma for stacks can
/// bring that sooner. It can also keep the blows when they should be used up: then the gain comes with the next blow,
/// which already counts towards the next one.
/// </summary>
public sealed class EveryFewBlows(Player hero)
{
    readonly StackCounter _blows = new(hero);

    /// <summary>Karma has kept the blows, so the gain comes with the next one.</summary>
    bool _isOwed;

    public int Count => _blows.Count;

    /// <summary>Counts a blow. Returns how many gains it brings.</summary>
    public int Add(int required)
    {
        int gains = 0;
        if (_isOwed)
        {
            gains++;
            Forget();
        }
        _blows.Gain(required);
        if (_blows.Count < required)
            return gains;
        _isOwed = !_blows.Lose();
        return _isOwed ? gains : gains + 1;
    }

    public void Forget()
    {
        _isOwed = false;
        _blows.Clear();
    }
}
