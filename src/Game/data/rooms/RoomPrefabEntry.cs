using Engine;

/// <summary>One room that a stage can be built from.</summary>
public sealed class RoomPrefabEntry : ICompleted
{
    /// <summary>
    /// Saves name the room by this, so no other room may have it. Left out, it is the name of its template.
    /// </summary>
    public string prefabName = "";
    public required Template prefab;

    /// <summary>Whether it is the mirror image of its template. Then it has a name of its own.</summary>
    public bool isMirrored;

    /// <summary>A number of <see cref="StageType"/>; 0 fits any stage, and 99 fits the tutorial too.</summary>
    public int stageCode;
    public required RoomType roomType;
    public int roomNumber;

    public string PrefabNameForSave => prefabName.Length > 0 ? prefabName : prefab.Name;

    /// <summary>Writes the name down, since what is drawn for a room depends on it as well.</summary>
    public void Complete() => prefabName = PrefabNameForSave;
}
