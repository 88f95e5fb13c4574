using BenchmarkDotNet.Columns;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Diagnosers;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Loggers;
using BenchmarkDotNet.Reports;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.Emit;

// Prints one table: what the game costs in each step, and the bytes that it leaves behind.
ManualConfig config = ManualConfig.CreateEmpty()
    .AddJob(Job.ShortRun.WithToolchain(InProcessEmitToolchain.Instance))
    .AddColumnProvider(DefaultColumnProviders.Descriptor, DefaultColumnProviders.Statistics, DefaultColumnProviders.Metrics)
    .AddDiagnoser(MemoryDiagnoser.Default)
    .WithOptions(ConfigOptions.DisableLogFile | ConfigOptions.JoinSummary);
config.ArtifactsPath = Path.Combine(Path.GetTempPath(), "bench");

Summary[] summaries = BenchmarkRunner.Run([typeof(Steps), typeof(Paths), typeof(Attacks), typeof(DamageNumbers)], config);
foreach (Summary summary in summaries) BenchmarkDotNet.Exporters.MarkdownExporter.Console.ExportToLog(summary, ConsoleLogger.Default);
return summaries.Any(summary => summary.HasCriticalValidationErrors) ? 1 : 0;
