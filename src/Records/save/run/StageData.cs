/// <summary>The rooms of a stage, one for each floor. Without rooms it counts as missing.</summary>
public sealed class StageData
{
    public int stageNumber;
    public List<RoomType> roomSequence = [];
    public int stageSeed;

    public StageData() { }

    public StageData(int stageNumber, List<RoomType> roomSequence, int stageSeed)
    {
        this.stageNumber = stageNumber;
        this.roomSequence = roomSequence;
        this.stageSeed = stageSeed;
    }
}
