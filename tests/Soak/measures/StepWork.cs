using System.Runtime;

/// <summary>What one step has cost, and how much of that was compiling and tidying of memory.</summary>
readonly record struct StepWork(double Milliseconds, double Compiling, int Collections)
{
    public static StepWork Measure(GameDriver driver)
    {
        double start = WorkTime.Milliseconds;
        TimeSpan compiled = JitInfo.GetCompilationTime(currentThread: true);
        int collections = GC.CollectionCount(0);
        driver.Step();
        return new(
            WorkTime.Milliseconds - start,
            (JitInfo.GetCompilationTime(currentThread: true) - compiled).TotalMilliseconds,
            GC.CollectionCount(0) - collections
        );
    }

    public override string ToString() =>
        FormattableString.Invariant(
            $"{Milliseconds:0.0} ms, {Compiling:0.0} of them compiling, {Collections} collections"
        );
}
