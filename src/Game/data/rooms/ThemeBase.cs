using Engine;

/// <summary>The pieces that a room is dressed with.</summary>
[Folder("stages/themes", Many = true)]
public abstract class ThemeBase : ContentRecord
{
    /// <summary>Nothing reads it: the record has a name already.</summary>
    public string themeName = "";
    public List<ThemePrefabSet> prefabSets = [];

    /// <summary>
    /// The theme that lends the pieces which this one lacks. They get their pictures from <see cref="place"/>.
    /// </summary>
    public ThemeBase? like;
    public PlaceLook? place;

    public Template? GetPrefab(ThemedObjectType type, IChance? chance = null)
    {
        if (FindOwn(type, chance) is { } own)
            return own;
        Template? common = like?.FindOwn(type, chance);
        return common is not null && place?.PictureOf(type, chance) is { } picture ? common.With(picture) : common;
    }

    Template? FindOwn(ThemedObjectType type, IChance? chance) =>
        prefabSets.Find(set => set.piece == type)?.GetPrefab(chance);
}

/// <summary>The variants of one piece.</summary>
public sealed class ThemePrefabSet
{
    public required ThemedObjectType piece;
    public List<Template> prefabs = [];

    /// <param name="chance">Draws the variant. Left out, the game's common chance does.</param>
    public Template? GetPrefab(IChance? chance = null) =>
        prefabs.Count < 2 ? prefabs.FirstOrDefault() : (chance ?? Game.Of<IChance>()).Pick(prefabs);
}
