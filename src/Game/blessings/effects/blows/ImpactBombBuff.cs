using System.Collections;
using System.Numerics;
using Engine;

public sealed class ImpactBombBuff : BlessBuff
{
    /// <summary>Without another hit, the bomb goes out after this time.</summary>
    public required float burnSeconds;
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveImpactBombEffect(player, instance, this);
}

/// <summary>A hit leaves a bomb on the enemy. Each further hit brings it closer to exploding.</summary>
public sealed class ActiveImpactBombEffect(Player player, BlessInstance instance, ImpactBombBuff buff)
    : BlessingEffect(player, instance)
{
    readonly Dictionary<Ref<Enemy>, Bomb> _bombs = [];
    int _requiredHitCount;

    protected override void Begin() => OnHit(Tick);

    protected override void RecalculateStats() => _requiredHitCount = CountOf(BlessTag.Scale);

    void Tick(IDamageable? target, DamageInfo hit)
    {
        if (buff.attacksByGrade.Has(hit.AttackData) || EnemyOf(target) is not { } enemy)
            return;
        if (!_bombs.TryGetValue(enemy, out Bomb? bomb))
        {
            bomb = new(new(Hero));
            bomb.Burning = Run(Co_Burn(enemy, bomb));
            // The hero is switched off, so no routine could put the bomb out.
            if (bomb.Burning is null)
                return;
        }
        bomb.Hits.Gain();
        if (bomb.Hits.Count >= _requiredHitCount)
        {
            Explode(new(enemy.Object.Position, 0));
            if (bomb.Hits.Lose())
            {
                bomb.Burning!.Stop(); // It has burned since the first hit.
                return;
            }
        }
        Light(bomb, enemy);
    }

    void Explode(Vector3 place) =>
        InTurn(() =>
        {
            Hero.AttackSystem.GenerateAttack(buff.attacksByGrade.For(Instance), Hero, targetingResult: new([place]));
            FlashIcon();
        });

    /// <summary>Shows that the bomb is ticking, and gives it its whole time again.</summary>
    void Light(Bomb bomb, Enemy enemy)
    {
        bomb.End = Hero.Clock.Time + BlessingTimeHelper.GetScaledDuration(buff.burnSeconds);
        Pool.Return(bomb.Seen.Now);
        bomb.Seen = Mark(enemy, Put(BlessEffectType.ImpactBombStack, enemy.Object.Position));
    }

    /// <summary>Without further hits the bomb goes out, unless karma keeps it.</summary>
    IEnumerator Co_Burn(Ref<Enemy> meant, Bomb bomb)
    {
        _bombs[meant] = bomb;
        try
        {
            do yield return null;
            while (meant.Now is { IsDie: false } enemy && (!Hero.Clock.IsOver(bomb.End) || TryRelight(bomb, enemy)));
        }
        finally
        {
            _bombs.Remove(meant);
            Pool.Return(bomb.Seen.Now);
        }
    }

    bool TryRelight(Bomb bomb, Enemy enemy)
    {
        if (bomb.Hits.Lose())
            return false;
        Light(bomb, enemy);
        return true;
    }

    sealed class Bomb(StackCounter hits)
    {
        public StackCounter Hits => hits;
        public double End { get; set; }
        public Ref<SceneObject> Seen { get; set; }
        public Routine? Burning { get; set; }
    }
}
