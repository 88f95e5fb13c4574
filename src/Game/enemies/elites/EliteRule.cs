using Engine;

/// <summary>Makes an enemy an elite for one life. An aura shows which kind.</summary>
abstract class EliteRule(Enemy enemy)
{
    Ref<SceneObject> _aura;

    /// <summary>The picture of its badge; null once the player has been told about it.</summary>
    Picture? _news;

    public abstract EliteVariantType Variant { get; }

    /// <summary>The name of its effect in `content/effects/elites`.</summary>
    protected abstract string Aura { get; }
    protected virtual float Scale => 1;

    /// <summary>The elite starts with all of its increased health.</summary>
    protected virtual bool IsHealed => true;
    protected Enemy Enemy => enemy;

    public virtual void Begin()
    {
        enemy.HideNextGain();
        enemy.AttributeSystem.BeginBatchUpdate();
        Strengthen();
        enemy.AttributeSystem.EndBatchUpdate();
        if (IsHealed)
            enemy.SetHealthUnseen(enemy.MaxHp);
        enemy.ScaleFigure(Scale);
        SceneObject aura = Attach(Aura, enemy);
        _aura = aura;
        _news = aura.Find("Badge")!.Need<Sprite>().picture; // Each aura has one.
    }

    public virtual void End()
    {
        enemy.ScaleFigure(1);
        Pool.Return(_aura.Now);
    }

    /// <summary>Called in each step while the game isn't paused.</summary>
    public void Step()
    {
        if (_news is { } badge)
            FirstMeeting.TellOfElite(enemy, badge);
        _news = null;
        // Whoever swoops down hangs over the hero first, who would seem to be the elite.
        _aura.Now?.IsOn = !enemy.IsVanished;
        Update();
    }

    protected virtual void Update() { }

    protected virtual void Strengthen() => Raise(StatType.Hp, 0.3f);

    protected void Raise(StatType stat, float part) =>
        enemy.AttributeSystem.AddModifier(stat, new(part, ModifierType.Percent, enemy, StatModifierLayer.Run));

    protected static SceneObject Attach(string effect, Enemy to)
    {
        SceneObject shown = Pool.Get(Game.Of<Content>().Get<Template>(effect), to.Object.Position);
        shown.SetParent(to.Object);
        shown.LocalPosition = default;
        return shown;
    }
}
