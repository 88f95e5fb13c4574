using Engine;

/// <summary>What a step costs, in milliseconds, and how much it leaves behind.</summary>
/// <param name="Bytes">What a step leaves behind on average.</param>
/// <param name="WithGarbage">How many steps left anything behind.</param>
sealed record StepTimes(int Steps, double Median, double Of99In100, double Most, long Bytes, int WithGarbage)
{
    /// <param name="before">Done before each step, and not counted.</param>
    /// <param name="counts">Tells after each step whether it counts; left out, all do.</param>
    public static StepTimes Measure(
        Game game,
        int seconds,
        int warmUpSeconds,
        Action? before = null,
        Func<bool>? counts = null
    )
    {
        // The list has its whole size from the start: as it grew, it would bring on collections of its own.
        var milliseconds = new List<double>(seconds * Clock.StepsPerSecond);
        long bytes = 0;
        int withGarbage = 0;
        for (int step = -warmUpSeconds * Clock.StepsPerSecond; step < seconds * Clock.StepsPerSecond; step++)
        {
            before?.Invoke();
            long allocated = GC.GetAllocatedBytesForCurrentThread();
            double start = WorkTime.Milliseconds;
            game.Step();
            double took = WorkTime.Milliseconds - start;
            long left = GC.GetAllocatedBytesForCurrentThread() - allocated;
            if (step < 0 || counts?.Invoke() == false)
                continue;
            milliseconds.Add(took);
            bytes += left;
            if (left > 0)
                withGarbage++;
        }
        milliseconds.Sort();
        return new(
            milliseconds.Count,
            Sorted.At(milliseconds, 0.5),
            Sorted.At(milliseconds, 0.99),
            Sorted.At(milliseconds, 1),
            bytes / Math.Max(1, milliseconds.Count),
            withGarbage
        );
    }
}
