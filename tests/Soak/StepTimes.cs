using Engine;

/// <summary>What a step costs, in milliseconds, and how much it leaves behind.</summary>
sealed record StepTimes(double Median, double Of99In100, double Most, long Bytes)
{
    /// <param name="before">Done before each step, and not counted.</param>
    public static StepTimes Measure(Game game, int seconds, int warmUpSeconds, Action? before = null)
    {
        // Whole from the start: as it grew, it would bring on collections of its own.
        var milliseconds = new List<double>(seconds * Clock.StepsPerSecond);
        long bytes = 0;
        for (int step = -warmUpSeconds * Clock.StepsPerSecond; step < seconds * Clock.StepsPerSecond; step++)
        {
            before?.Invoke();
            long allocated = GC.GetAllocatedBytesForCurrentThread();
            double start = WorkTime.Milliseconds;
            game.Step();
            (double took, long left) = (WorkTime.Milliseconds - start, GC.GetAllocatedBytesForCurrentThread() - allocated);
            if (step < 0) continue;
            milliseconds.Add(took);
            bytes += left;
        }
        milliseconds.Sort();
        return new(Kills.At(milliseconds, 0.5), Kills.At(milliseconds, 0.99), Kills.At(milliseconds, 1), bytes / milliseconds.Count);
    }
}
