/// <summary>
/// Pays once for so many blows. Karma for stacks brings it sooner. Where karma keeps the blows instead of using them
/// up, it pays with the next one, which counts towards the next time already.
/// </summary>
public sealed class EveryFewBlows(Player hero)
{
    readonly StackCounter _blows = new(hero);
    bool _isOwed;

    public int Count => _blows.Count;

    /// <summary>How often it pays now.</summary>
    public int Add(int required)
    {
        int payments = 0;
        if (_isOwed)
        {
            payments++;
            Forget();
        }
        _blows.Gain(required);
        if (_blows.Count < required)
            return payments;
        _isOwed = !_blows.Lose();
        return _isOwed ? payments : payments + 1;
    }

    public void Forget()
    {
        _isOwed = false;
        _blows.Clear();
    }
}
