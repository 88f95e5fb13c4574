/// <summary>A floor of the hidden mine that isn't done: where its rocks lie, and what was found there.</summary>
public sealed class HiddenMineRockFloorSave
{
    public int floorProgress = -1;
    public bool stoneObtained;
    public int grindstoneGained;
    public int stoneShardGained;
    public int stoneGained;

    /// <summary>The last stone that was found; 0 for none.</summary>
    public int stoneItemId;
    public HiddenMineRockCellSave[] cells = [];
}

public sealed class HiddenMineRockCellSave
{
    public int x;
    public int y;
    public bool isSpecial;
    public int content;
    public bool broken;
}
