using Engine;

/// <summary>How long a screen keeps the game waiting when it is opened, with its picture, and what it leaves behind at rest.</summary>
sealed class PopupTimes
{
    const int Seconds = 5;

    readonly GameDriver _driver;
    readonly SpriteList _seen = new();

    public PopupTimes(GameDriver driver)
    {
        _driver = driver;
        // Others have been open before.
        DungeonEnterPopupUI other = Popups.Get<DungeonEnterPopupUI>();
        other.OpenForDungeonEntry(null);
        Play();
        other.Close();
        Play();
    }

    /// <param name="settle">What a player does until it rests.</param>
    public (double Milliseconds, long BytesASecond) Look(Action open, Action close, Action? settle = null)
    {
        double longest = Play(open);
        settle?.Invoke();
        for (int i = 0; i < Seconds; i++) Play();
        long least = Enumerable.Range(0, Seconds).Min(_ =>
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            Play();
            return GC.GetAllocatedBytesForCurrentThread() - before;
        });
        close();
        Play();
        return (Math.Round(longest, 1), least);
    }

    /// <summary>For a second.</summary>
    /// <returns>The longest step.</returns>
    double Play(Action? first = null)
    {
        double longest = 0;
        for (int step = 0; step < Clock.StepsPerSecond; step++)
        {
            double start = WorkTime.Milliseconds;
            if (step == 0) first?.Invoke();
            _driver.Step();
            _seen.Clear();
            _driver.Game.Screens.Draw(_seen);
            longest = Math.Max(longest, WorkTime.Milliseconds - start);
        }
        return longest;
    }
}
