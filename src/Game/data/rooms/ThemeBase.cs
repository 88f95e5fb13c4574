/// <summary>The pieces that a room is dressed with.</summary>
public abstract class ThemeBase
{
    public required string themeName;
    /// <summary>One set for each <see cref="ThemedObjectType"/>, in that order; those at the end may be missing.</summary>
    public ThemePrefabSet?[] prefabSets = [];
}

/// <summary>The variants of one piece.</summary>
public sealed class ThemePrefabSet
{
    public List<string> prefabs = [];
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
