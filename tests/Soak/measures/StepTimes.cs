using Engine;

/// <summary>How many milliseconds a step takes, and how many bytes of garbage it leaves.</summary>
/// <param name="Bytes">The average garbage of a step.</param>
/// <param name="WithGarbage">How many steps left any garbage.</param>
sealed record StepTimes(int Steps, double Median, double Of99In100, double Most, long Bytes, int WithGarbage)
{
    public static StepTimes Measure(Game game, int seconds, int warmUpSeconds)
    {
        // The list gets its full size at once: growing it would cause garbage collections of its own.
        var milliseconds = new List<double>(seconds * Clock.StepsPerSecond);
        long bytes = 0;
        int withGarbage = 0;
        for (int step = -warmUpSeconds * Clock.StepsPerSecond; step < seconds * Clock.StepsPerSecond; step++)
        {
            long allocated = GC.GetAllocatedBytesForCurrentThread();
            double start = WorkTime.Milliseconds;
            game.Step();
            double took = WorkTime.Milliseconds - start;
            long left = GC.GetAllocatedBytesForCurrentThread() - allocated;
            if (step < 0)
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
