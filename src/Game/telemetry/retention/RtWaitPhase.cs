namespace OutGame.Analytics;

/// <summary>A wait begins and ends.</summary>
public static class RtWaitPhase
{
    public const string Start = "start";
    public const string End = "end";

    public static IReadOnlyList<string> All { get; } = [Start, End];
}
