using System.Collections;
using System.Numerics;
using Engine;

public sealed class FireworksBuff : BlessBuff
{
    public required AttackData firecrackerAttackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveFireworksEffect(player, instance, firecrackerAttackData);
}

/// <summary>A blow that reaches far may set off firecrackers, all for whoever is nearest.</summary>
public sealed class ActiveFireworksEffect(Player player, BlessInstance instance, AttackData firecracker) : CompanionEffect(player, instance)
{
    const float UsualChance = 0.3f, SecondsBetween = 0.05f;
    const int UsualCount = 2;

    readonly Summoner _summoner = new(player, instance);
    readonly LastWave _wave = new(player, firecracker);
    float _chance;
    int _count;

    protected override void Begin()
    {
        OnAreaHit(MaybeLight);
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats()
    {
        _chance = ValueOf(BlessTag.Chance) ?? UsualChance;
        _count = CountOf(BlessTag.Scale) ?? UsualCount;
    }

    void MaybeLight(IDamageable? target, DamageInfo hit)
    {
        if (_wave.Begins(target, hit) && Rolls(_chance)) InTurn(() =>
        {
            _summoner.Bring((strength, _) => Run(Co_Throw(strength)));
            FlashIcon();
        });
    }

    IEnumerator Co_Throw(float strength)
    {
        if (FindNearestFoe() is not { } nearest) yield break;
        Ref<SceneObject> meant = nearest.Object;
        for (int left = _count; left > 0 && !Hero.IsDie && meant.Now is { } target; left--)
        {
            _summoner.Send(firecracker, strength, Place, new(target.Position, 0), target);
            if (left > 1) yield return Wait.Seconds(SecondsBetween);
        }
    }
}
