namespace OutGame.Analytics;

/// <summary>The date from which an account counts as new.</summary>
public static class RtCohortBasis
{
    public const string AccountCreated = "account_created";
    public const string InstrumentationStart = "instrumentation_start";
    public const string Unresolved = "unresolved";

    public static IReadOnlyList<string> All { get; } = [AccountCreated, InstrumentationStart, Unresolved];
}
