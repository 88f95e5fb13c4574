namespace OutGame.Analytics;

/// <summary>What a hero wears.</summary>
public static class RtItemKind
{
    public const string Equipment = "equipment";
    public const string Stone = "stone";

    public static IReadOnlyList<string> All { get; } = [Equipment, Stone];
}
