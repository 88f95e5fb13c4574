/// <summary>The stones that somebody has found in the mine since he came.</summary>
public sealed class HiddenMineVisitStoneList
{
    public HiddenMineVisitStoneEntry[] entries = [];
}

public sealed class HiddenMineVisitStoneEntry
{
    public int itemId;
    public int count;
}
