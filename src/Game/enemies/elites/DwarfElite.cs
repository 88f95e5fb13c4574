/// <summary>Small and fast.</summary>
sealed class DwarfElite(Enemy enemy) : EliteRule(enemy)
{
    public override EliteVariantType Variant => EliteVariantType.Dwarf;
    protected override string Aura => "dwarf-aura";
    protected override float Scale => 0.8f;
    /// <summary>
    /// Strengthen raises only speed here, not health as in the base, so there is no added health to
    /// fill.
    /// </summary>
    protected override bool IsHealed => false;

    protected override void Strengthen() => Raise(StatType.MoveSpeed, 0.5f);
}
