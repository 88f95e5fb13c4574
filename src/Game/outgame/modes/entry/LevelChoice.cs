/// <summary>
/// The level on which a mode will be entered. The highest open one is suggested until the player picks another, which
/// then stays also when the server opens more levels.
/// </summary>
sealed class LevelChoice
{
    int _highest = 1;
    bool _isPicked;

    public int Chosen { get; private set; } = 1;
    public bool HasLower => Chosen > 1;
    public bool HasHigher => Chosen < _highest;

    /// <param name="highest">The highest level that is open now.</param>
    public void Suggest(int highest)
    {
        _highest = highest;
        Chosen = _isPicked ? Math.Min(Chosen, highest) : highest;
    }

    /// <param name="by">-1 only if it <see cref="HasLower"/>, and 1 only if it <see cref="HasHigher"/>.</param>
    public void Step(int by)
    {
        Chosen += by;
        _isPicked = true;
    }

    /// <summary>Called for another mode or chapter, which has levels of its own.</summary>
    public void Restart(int highest)
    {
        _isPicked = false;
        Suggest(highest);
    }
}
