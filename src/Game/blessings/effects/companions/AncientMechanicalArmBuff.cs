using System.Numerics;
using Engine;

public sealed class AncientMechanicalArmBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveAncientMechanicalArmEffect(player, instance);
}

/// <summary>From time to time an iron arm grabs the nearest enemy and holds it.</summary>
public sealed class ActiveAncientMechanicalArmEffect(Player player, BlessInstance instance)
    : CompanionEffect(player, instance),
        IUpdatableBuff
{
    float _interval,
        _range,
        _timer;
    Ref<AncientMechanicalArmProjectile> _arm;

    /// <summary>An arm that is out when the blessing is lost still comes back by itself.</summary>
    protected override void Begin() => OnRoomEnter(() => _timer = 0);

    protected override void RecalculateStats()
    {
        _interval = ValueOf(BlessTag.Time);
        _range = ValueOf(BlessTag.Scale);
    }

    /// <summary>The timer stops while the arm is out.</summary>
    public void Update(float deltaTime)
    {
        if (_arm.Now is not null || Hero.IsDie)
            return;
        _timer = MathF.Min(_timer + BlessingTimeHelper.GetScaledDeltaTime(deltaTime), _interval);
        if (_timer < _interval || FindNearestEnemyInRange() is not { } target)
            return;
        _timer = 0;
        var arm = Put(BlessEffectType.AncientMechanicalArm, Hero.Object.Position)
            .Need<AncientMechanicalArmProjectile>();
        _arm = arm;
        arm.Launch(Hero, target, _range, FlashIcon);
        FlashIcon();
    }

    Enemy? FindNearestEnemyInRange()
    {
        Enemy? nearest = null;
        float least = float.MaxValue;
        IReadOnlyList<Enemy> all = RoomEnemies;
        for (int i = 0; i < all.Count; i++)
        {
            float distance = Vector2.Distance(all[i].Object.Position, Hero.Object.Position);
            if (distance <= _range && distance < least && CombatTargets.IsFoe(all[i]))
                (nearest, least) = (all[i], distance);
        }
        return nearest;
    }
}
