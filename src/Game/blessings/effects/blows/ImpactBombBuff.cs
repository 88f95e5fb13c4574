using System.Collections;
using System.Numerics;
using Engine;

public sealed class ImpactBombBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveImpactBombEffect(player, instance, attacksByGrade);
}

/// <summary>Whoever is hit carries a bomb that ticks with each further hit, and goes off after enough of them.</summary>
public sealed class ActiveImpactBombEffect(Player player, BlessInstance instance, AttacksByGrade attacks) : BlessingEffect(player, instance)
{
    const float StackTimeout = 3, UsualHits = 6;

    readonly Dictionary<Ref<Enemy>, Bomb> _bombs = [];
    int _requiredHitCount;

    protected override void Begin() => OnHit(Tick);

    protected override void RecalculateStats() => _requiredHitCount = (int)MathF.Round(ValueOf(BlessTag.Scale) ?? UsualHits);

    void Tick(IDamageable? target, DamageInfo hit)
    {
        if (hit.AttackData is null || attacks.Has(hit.AttackData) || EnemyOf(target) is not { } enemy) return;
        if (!_bombs.TryGetValue(enemy, out Bomb? bomb)) _bombs[enemy] = bomb = new(new(Hero));
        bomb.Hits.Gain();
        bomb.Waiting?.Stop();
        if (bomb.Hits.Count >= _requiredHitCount)
        {
            Hero.AttackSystem?.GenerateAttack(attacks.For(Instance), Hero, targetingResult: new([new Vector3(enemy.Object.Position, 0)]));
            FlashIcon();
            if (bomb.Hits.Lose())
            {
                _bombs.Remove(enemy);
                return;
            }
        }
        bomb.Waiting = Run(Co_Wait(enemy, bomb));
    }

    /// <summary>Without further hits it goes out, unless karma keeps it.</summary>
    IEnumerator Co_Wait(Enemy enemy, Bomb bomb)
    {
        Ref<Enemy> meant = enemy;
        Ref<SceneObject> seen = MarkOnFoe.Put(ObjectPoolManager.Instance?.Get<Effect>((int)BlessEffectType.ImpactBombStack, enemy.Object.Position, category: EffectCategory.Bless), enemy);
        try
        {
            do
            {
                for (double end = Hero.Clock.Time + BlessingTimeHelper.GetScaledDuration(StackTimeout); !Hero.Clock.IsOver(end) && meant.Now is { IsDie: false };) yield return null;
            }
            while (meant.Now is { IsDie: false } && !bomb.Hits.Lose());
            _bombs.Remove(meant);
        }
        finally { Pool.Return(seen.Now); }
    }

    sealed class Bomb(StackCounter hits)
    {
        public StackCounter Hits => hits;
        public Routine? Waiting { get; set; }
    }
}
