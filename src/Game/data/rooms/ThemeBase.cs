using Engine;

/// <summary>The pieces that a room is dressed with.</summary>
[Folder("stages/themes")]
public abstract class ThemeBase : ContentRecord
{
    public required string themeName;
    public Dictionary<ThemedObjectType, ThemePrefabSet> prefabSets = [];

    public Template? GetPrefab(ThemedObjectType type) => prefabSets.GetValueOrDefault(type)?.GetPrefab();
}

/// <summary>The variants of one piece.</summary>
public sealed class ThemePrefabSet
{
    public List<Template> prefabs = [];

    /// <summary>Which one it is may differ each time that a room is entered.</summary>
    public Template? GetPrefab() => prefabs.Count < 2 ? prefabs.FirstOrDefault() : Game.Of<IChance>().Pick(prefabs);
}

public sealed class StageTheme : ThemeBase
{
    public required StageTypeWithFlag stages;
}

/// <summary>Goes before the theme of the stage in rooms of its kind.</summary>
public sealed class RoomTheme : ThemeBase
{
    public required RoomType roomType;
}
