/// <summary>A blessing that a hero owns.</summary>
public partial class BlessInstance
{
    public Bless? BaseData { get; init; }

    public int GetGradeForTag(BlessTag tag) => 0;
}
