/// <summary>Large, tough and strong.</summary>
sealed class GiantElite(Enemy enemy) : EliteRule(enemy)
{
    SeeThrough? _window;

    public override EliteVariantType Variant => EliteVariantType.Giant;
    protected override string Aura => "giant-aura";
    protected override float Scale => 1.3f;

    public override void Begin()
    {
        base.Begin();
        _window = Enemy.Object.Add<SeeThrough>();
    }

    public override void End()
    {
        base.End();
        if (_window is { IsAlive: true })
            Enemy.Object.Remove(_window);
    }

    protected override void Strengthen()
    {
        Raise(StatType.Attack, 0.5f);
        Raise(StatType.Hp, 1);
    }
}
