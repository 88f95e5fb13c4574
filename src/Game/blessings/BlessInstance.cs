/// <summary>A blessing that a hero owns.</summary>
public partial class BlessInstance
{
    public Bless? BaseData { get; init; }

    /// <summary>The first one gives it its colour on the board.</summary>
    public HashSet<BlessTag> ActiveTags { get; init; } = [];

    public int GetGradeForTag(BlessTag tag) => 0;
}
