/// <summary>The stones that the player has found in this visit to the mine.</summary>
public sealed class HiddenMineVisitStoneList
{
    public HiddenMineVisitStoneEntry[] entries = [];
}

public sealed class HiddenMineVisitStoneEntry
{
    public int itemId;
    public int count;
}
