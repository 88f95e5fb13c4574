namespace OutGame.Analytics;

/// <summary>The kinds of things that a hero wears.</summary>
public static class RtItemKind
{
    public const string Equipment = "equipment";
    public const string Stone = "stone";

    public static IReadOnlyList<string> All { get; } = [Equipment, Stone];
}
