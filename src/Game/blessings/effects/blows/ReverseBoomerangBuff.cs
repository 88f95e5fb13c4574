/*
 * Answers an area hit with a boomerang that starts at the enemy's cell and is sent to a point just
 * behind the hero. After each throw the effect rests for a set time.
 */
using System.Numerics;
using Audio.SFX;

public sealed class ReverseBoomerangBuff : BlessBuff
{
    public required float restSeconds;
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveReverseBoomerangEffect(player, instance, this);
}

/// <summary>An area attack that hits may send a boomerang from its target through the hero and back.</summary>
public sealed class ActiveReverseBoomerangEffect(Player player, BlessInstance instance, ReverseBoomerangBuff buff)
    : BlessingEffect(player, instance)
{
    const float BehindPlayerTiles = 1,
        TooNear = 0.0001f;

    float _chance;
    double _nextTime;

    protected override void Begin() => OnAreaHit(MaybeReturn);

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void MaybeReturn(IDamageable? target, DamageInfo hit)
    {
        // The boomerang's own hits are refused, or it could call the next one. The roll comes
        // last, so hits during the rest don't use one, and a failed roll doesn't start a rest.
        if (
            hit.AttackData == buff.attackData
            || !Hero.Clock.IsOver(_nextTime)
            || EnemyOf(target) is not { } enemy
            || !Rolls(_chance)
        )
            return;
        Vector3 from = CellOf(enemy),
            way = Place - from;
        // If the hero stands on the enemy's cell, there is no direction to normalize, so the
        // boomerang flies up the Y axis.
        way = way.LengthSquared() > TooNear ? Vector3.Normalize(way) : Vector3.UnitY;
        _nextTime = Hero.Clock.Time + buff.restSeconds;
        // With the enemy at (4, 0) and the hero at (1, 0), way is (-1, 0) and the far point is (0,
        // 0), one tile past the hero.
        Hero.AttackSystem.CreateModuleExecutor(
            buff.attackData,
            Hero,
            Hero.Object,
            Place + way * BehindPlayerTiles,
            from
        );
        Sfx.PlayAt(SfxId.Blessing_Boomerang_Spawn, enemy.Object.Position);
        FlashIcon();
    }
}
