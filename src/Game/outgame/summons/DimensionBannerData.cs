/// <summary>A summon banner.</summary>
public sealed partial class DimensionBannerData
{
    public string? Id { get; init; }
    public string? Name { get; init; }
    /// <summary>The name of the hero that it features.</summary>
    public string? CharacterType { get; init; }
    /// <summary>Unix seconds; 0 or less for no end.</summary>
    public long EndUtc { get; init; }
}
