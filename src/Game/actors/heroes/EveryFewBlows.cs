/// <summary>
/// Pays once for so many blows. Karma for stacks brings it sooner, or keeps the blows that it has cost: then it pays
/// again with the next one.
/// </summary>
public sealed class EveryFewBlows(Player hero)
{
    readonly StackCounter _blows = new(hero);
    bool _isOwed;

    public int Count => _blows.Count;

    /// <summary>How often it pays now.</summary>
    public int Add(int required)
    {
        int due = _isOwed ? 1 : 0;
        if (_isOwed)
            Forget();
        _blows.Gain(required);
        if (_blows.Count < required)
            return due;
        _isOwed = !_blows.Lose();
        return _isOwed ? due : due + 1;
    }

    public void Forget()
    {
        _isOwed = false;
        _blows.Clear();
    }
}
