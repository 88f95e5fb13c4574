using Engine;

/// <summary>A game that also draws each step, and what both cost.</summary>
sealed class ShownGame(GameDriver driver)
{
    readonly SpriteList _seen = new();

    /// <param name="first">Called in the first step, and measured with it.</param>
    /// <returns>The longest step, in milliseconds.</returns>
    public double Run(float seconds = 1, Action? first = null)
    {
        double longest = 0;
        for (int steps = (int)(seconds * Clock.StepsPerSecond); steps > 0; steps--, first = null)
        {
            double start = WorkTime.Milliseconds;
            first?.Invoke();
            driver.Step();
            Draw();
            longest = Math.Max(longest, WorkTime.Milliseconds - start);
        }
        return Math.Round(longest, 1);
    }

    /// <summary>
    /// How many bytes of garbage nine of ten pictures leave at most. The few in which a countdown changes its text
    /// don't count.
    /// </summary>
    public long BytesOfAPicture()
    {
        const int Pictures = 200,
            StepsOfPicture = 2;
        var bytes = new long[Pictures];
        for (int i = 0; i < Pictures; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < StepsOfPicture; step++)
                driver.Step();
            Draw();
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Array.Sort(bytes);
        return bytes[Pictures * 9 / 10];
    }

    void Draw()
    {
        _seen.Clear();
        driver.Game.Screens.Draw(_seen);
    }
}
