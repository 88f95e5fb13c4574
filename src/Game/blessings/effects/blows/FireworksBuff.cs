/*
 * Answers area hits with a volley of firecrackers at the enemy nearest to the hero. MaybeLight
 * asks the LastWave whether a hit may start a volley, makes the roll, and lets the Summoner start
 * Co_Throw with a strength. Co_Throw chooses its target once and sends the shots one by one.
 */
using System.Collections;
using System.Numerics;
using Engine;

public sealed class FireworksBuff : BlessBuff
{
    public required AttackData firecrackerAttackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveFireworksEffect(player, instance, firecrackerAttackData);
}

/// <summary>An area attack that hits may set off firecrackers, which all fly at the nearest enemy.</summary>
public sealed class ActiveFireworksEffect(Player player, BlessInstance instance, AttackData firecracker)
    : BlessingEffect(player, instance)
{
    const float SecondsBetween = 0.05f;

    /// <summary>From one end of the largest room to the other.</summary>
    const int Reach = 24;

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
        _chance = ValueOf(BlessTag.Chance);
        _count = CountOf(BlessTag.Scale);
    }

    void MaybeLight(IDamageable? target, DamageInfo hit)
    {
        // The roll is made only for hits that TryBegin accepts.
        if (_wave.TryBegin(target, hit) && Rolls(_chance))
            InTurn(() =>
            {
                _summoner.Bring((strength, _) => Run(Co_Throw(strength)));
                FlashIcon();
            });
    }

    IEnumerator Co_Throw(float strength)
    {
        if (FindNearest() is not { } nearest)
            yield break;
        // Held as a Ref because the target may vanish between two shots. Now is then null, and the
        // volley ends.
        Ref<SceneObject> meant = nearest.Object;
        // Shots leave 0.05 seconds apart, so 10 of them take about half a second. If the hero dies
        // or the target is gone, the rest are dropped and no other target is sought. Place is read
        // anew for each shot, so they start from where the hero is by then.
        for (int left = _count; left > 0 && !Hero.IsDie && meant.Now is { } target; left--)
        {
            _summoner.Send(firecracker, strength, Place, new(target.Position, 0), target);
            yield return Wait.Seconds(SecondsBetween);
        }
    }

    /// <summary>The nearest in a straight line: a <see cref="Crowd"/> is sorted by steps from cell to cell.</summary>
    GridEntity? FindNearest()
    {
        using var foes = new Crowd(Hero, Reach, onlyFighting: true);
        GridEntity? nearest = null;
        float least = float.MaxValue;
        for (int i = 0; i < foes.Count; i++)
        {
            // Squared distances sort the same way as real ones and need no square root. In a tie
            // the earlier entity stays.
            float distance = Vector2.DistanceSquared(foes[i].Object.Position, Hero.Object.Position);
            if (distance < least)
                (nearest, least) = (foes[i], distance);
        }
        // Still null if the crowd is empty, and then Co_Throw throws nothing.
        return nearest;
    }
}
