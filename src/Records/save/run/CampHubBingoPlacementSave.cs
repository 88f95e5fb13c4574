/// <summary>The board of the camp, kept from run to run.</summary>
public sealed class CampHubBingoPlacementSave
{
    /// <summary>
    /// Tells which pair of arrays counts: 4 means the 16 slots of bingoBoard and cursedSlots, any
    /// other number the 9 slots of the 3x3 pair.
    /// </summary>
    public int bingoSize = BoardSize.Small;
    public string?[] bingoBoard = new string?[BoardSize.LargeSlots];
    public string?[] bingoBoard3x3 = new string?[BoardSize.SmallSlots];
    public bool[] cursedSlots = new bool[BoardSize.LargeSlots];
    public bool[] cursedSlots3x3 = new bool[BoardSize.SmallSlots];
    public List<BlessSaveData> resonanceBlessings = [];
    public int campBlessSeed;
    public bool campTempleBlessingConsumedThisCycle;
}
