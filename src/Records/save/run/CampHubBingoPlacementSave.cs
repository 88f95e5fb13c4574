/// <summary>The board of the camp, kept from run to run.</summary>
public sealed class CampHubBingoPlacementSave
{
    public int bingoSize = 3;
    public string?[] bingoBoard = new string?[16];
    public string?[] bingoBoard3x3 = new string?[9];
    public bool[] cursedSlots = new bool[16];
    public bool[] cursedSlots3x3 = new bool[9];
    public List<BlessSaveData> resonanceBlessings = [];
    public int campBlessSeed;
    public bool campTempleBlessingConsumedThisCycle;
}
