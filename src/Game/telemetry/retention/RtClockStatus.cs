namespace OutGame.Analytics;

/// <summary>Whether this device's clock can be believed.</summary>
public static class RtClockStatus
{
    public const string Ok = "ok";
    public const string Skew = "skew";
    public const string Unknown = "unknown";

    public static IReadOnlyList<string> All { get; } = [Ok, Skew, Unknown];
}
