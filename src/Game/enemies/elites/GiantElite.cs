/// <summary>Large, tough and strong.</summary>
sealed class GiantElite(Enemy enemy) : EliteRule(enemy)
{
    readonly SeeThrough _window = new();

    public override EliteVariantType Variant => EliteVariantType.Giant;
    protected override string Aura => "giant-aura";
    protected override float Scale => 1.3f;

    public override void Begin()
    {
        base.Begin();
        Enemy.Object.Add(_window);
    }

    public override void End()
    {
        base.End();
        Enemy.Object.Remove(_window);
    }

    /// <summary>
    /// Doesn't call the base, so its 0.3 of health isn't added to the 1 here. Begin fills the
    /// health only after this, so the giant starts with the raised maximum.
    /// </summary>
    protected override void Strengthen()
    {
        Raise(StatType.Attack, 0.5f);
        Raise(StatType.Hp, 1);
    }
}
