/// <summary>Which attack a blessing uses follows the grade of one of its tags.</summary>
public sealed class AttacksByGrade
{
    public required BlessTag tag;
    /// <summary>One for each grade, the lowest first.</summary>
    public required AttackData[] attacks;

    public AttackData For(BlessInstance blessing) => attacks[blessing.GetGradeForTag(tag)];
}
