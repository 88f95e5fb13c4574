using Engine;

/// <summary>
/// How long a screen keeps the game waiting when it is opened, with its picture, and what it leaves behind at rest.
/// </summary>
sealed class PopupTimes
{
    readonly ShownGame _shown;

    public PopupTimes(GameDriver driver)
    {
        _shown = new(driver);
        _shown.VisitGate();
    }

    /// <param name="settle">What a player does until it rests.</param>
    public (double Milliseconds, long BytesASecond) Look(Action open, Action close, Action? settle = null)
    {
        double longest = _shown.Run(first: open);
        settle?.Invoke();
        _shown.Run(5);
        long atRest = _shown.BytesASecond();
        close();
        _shown.Run();
        return (longest, atRest);
    }
}
