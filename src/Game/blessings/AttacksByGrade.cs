/// <summary>Which attack a blessing uses follows the grade of one of its tags.</summary>
public sealed class AttacksByGrade
{
    public required BlessTag tag;

    /// <summary>One attack for each grade, the lowest first.</summary>
    public required AttackData[] attacks;

    public AttackData For(BlessInstance blessing) => attacks[blessing.GetGradeForTag(tag)];

    /// <summary>Whether the attack belongs to any grade: one may still be on its way when the blessing grows.</summary>
    public bool Has(AttackData? attack) => Array.IndexOf(attacks, attack) >= 0;
}
