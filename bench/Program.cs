using System.Globalization;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Diagnosers;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Loggers;
using BenchmarkDotNet.Reports;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.Emit;
using Perfolizer.Horology;

// Prints one table: what the game costs in each step, the bytes that it leaves behind, and how soon it is there.
var log = new AccumulationLogger();
ManualConfig config = ManualConfig
    .CreateEmpty()
    .AddJob(
        Job.ShortRun.WithToolchain(InProcessEmitToolchain.Instance)
            .WithIterationTime(TimeInterval.FromMilliseconds(100))
            // The call itself takes nanoseconds. Measuring those would take longer than everything else.
            .WithEvaluateOverhead(false)
    )
    .AddDiagnoser(MemoryDiagnoser.Default)
    .AddLogger(log)
    .WithOptions(ConfigOptions.DisableLogFile);
config.ArtifactsPath = Path.Combine(Path.GetTempPath(), "bench");

string game = Published.Make("src", "Desktop"),
    soak = Published.Make("tests", "Soak");

// Each build bakes the pictures anew, and then content counts as unchecked: every start would read all of it.
Published.Run(game, ["--check"]);
IReadOnlyList<(string Name, double Value)> starts = StartTimes.Measure(game),
    runs = RunTimes.Measure(soak);
Summary[] summaries = BenchmarkRunner.Run(typeof(Steps).Assembly, config);

bool allRan = summaries.All(summary =>
    !summary.HasCriticalValidationErrors && summary.Reports.All(report => report.Success)
);

// Only the log says why a set-up has failed.
if (!allRan)
    Console.Error.WriteLine(log.GetLog());
Row("", "time", "bytes");
Row(new('-', 50), new('-', 12), new('-', 10));
foreach (BenchmarkReport report in summaries.SelectMany(summary => summary.Reports))
    Row(
        report.BenchmarkCase.Descriptor.WorkloadMethodDisplayInfo.Trim('\''),
        report.ResultStatistics is { } result
            ? string.Create(CultureInfo.InvariantCulture, $"{result.Mean / 1e6:0.0000} ms")
            : "failed",
        report.GcStats.GetBytesAllocatedPerOperation(report.BenchmarkCase)?.ToString(CultureInfo.InvariantCulture) ?? ""
    );
foreach ((string name, double value) in starts.Concat(runs))
    Row(name, value.ToString("0.##", CultureInfo.InvariantCulture), "");
return allRan ? 0 : 1;

static void Row(string name, string time, string bytes) =>
    Console.WriteLine($"| {name, -50} | {time, 12} | {bytes, 10} |");
