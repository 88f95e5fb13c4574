/*
 * Gathers the raid's season records from the content into one list, and looks one up by its
 * configId.
 */
using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>All seasons of the raid.</summary>
public sealed class BorderBlockadeSeasonRegistry
{
    public List<BorderBlockadeSeasonConfig> seasons = [];

    public static BorderBlockadeSeasonRegistry Load() =>
        new() { seasons = [.. Game.Of<Content>().All<BorderBlockadeSeasonConfig>()] };

    public bool TryGet(string? configId, [NotNullWhen(true)] out BorderBlockadeSeasonConfig? config)
    {
        // Compares exactly, case included; of two equal ids the first wins.
        config = seasons.Find(season => season.configId == configId);
        return config is not null;
    }
}
