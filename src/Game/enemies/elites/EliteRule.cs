using Engine;

/// <summary>What makes an enemy an elite for one life. It shows by its aura.</summary>
abstract class EliteRule(Enemy enemy)
{
    Ref<SceneObject> _aura;

    public abstract EliteVariantType Variant { get; }

    /// <summary>Below the effects in `content/effects/elites`.</summary>
    protected abstract string Aura { get; }
    protected virtual float Scale => 1;
    protected Enemy Enemy => enemy;

    public virtual void Begin()
    {
        Strengthen();
        AttributeSystem?.ForceRecalculate();
        enemy.ScaleFigure(Scale);
        _aura = Attach(Aura, enemy);
    }

    public virtual void End()
    {
        enemy.ScaleFigure(1);
        if (_aura.Now is { } shown) Pool.Return(shown);
    }

    /// <summary>In each step in which play doesn't wait.</summary>
    public virtual void Update() { }

    protected virtual void Strengthen()
    {
        Raise(StatType.Hp, 0.3f);
        Heal();
    }

    protected AttributeSystem? AttributeSystem => enemy.AttributeSystem;

    protected void Raise(StatType stat, float part) => AttributeSystem?.AddModifier(stat, new(part, ModifierType.Percent, enemy, StatModifierLayer.Run));

    /// <summary>Of its new health none is missing.</summary>
    protected void Heal()
    {
        AttributeSystem?.ForceRecalculate();
        enemy.SetHealthUnseen(enemy.MaxHp);
    }

    protected static SceneObject? Attach(string effect, Enemy to)
    {
        if (Game.Find<Content>()?.Find<Template>(effect) is not { } template) return null;
        SceneObject shown = Pool.Get(template, to.Object.Position);
        shown.SetParent(to.Object);
        shown.LocalPosition = default;
        return shown;
    }
}
