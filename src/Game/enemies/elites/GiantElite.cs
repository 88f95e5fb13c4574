/// <summary>Large, tough and strong.</summary>
sealed class GiantElite(Enemy enemy) : EliteRule(enemy)
{
    public override EliteVariantType Variant => EliteVariantType.Giant;
    protected override string Aura => "giant-aura";
    protected override float Scale => 1.3f;

    protected override void Strengthen()
    {
        Raise(StatType.Attack, 0.5f);
        Raise(StatType.Hp, 1);
    }
}
