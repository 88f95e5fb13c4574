/*
 * Leaves phantoms behind at normal hits and gives each the attack, a direction and a period.
 * LeavePhantom first makes room in the list, which runs from oldest to newest, and then appends
 * the new phantom. A duplicate may join it, which is kept in a field of its own, doesn't count
 * towards the limit and is removed at the next hit. When the effect ends, the listed phantoms and
 * the duplicate go back to the pool.
 */
using System.Numerics;
using Engine;

public sealed class IllusionBraceletBuff : BlessBuff
{
    public required AttackData attackData;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveIllusionBraceletEffect(player, instance, attackData);

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        // A count of 0 would make LeavePhantom call KeepNewest with -1, whose loop would then
        // reach for the first phantom of an empty list.
        foreach (ConditionData condition in possibleConditions)
            if (condition.possibleTag == BlessTag.Scale && condition.valuesByGrade.Any(static phantoms => phantoms < 1))
                check.Mistake("each grade must allow at least 1 phantom", nameof(possibleConditions));
    }
}

/// <summary>
/// With each normal hit a phantom of the hero stays behind, which repeats the same blow again and again.
/// </summary>
public sealed class ActiveIllusionBraceletEffect(Player player, BlessInstance instance, AttackData attackData)
    : BlessingEffect(player, instance)
{
    const float DuplicateSpawnOffset = 0.2f;

    readonly List<Ref<SceneObject>> _phantoms = [];
    Ref<SceneObject> _duplicate;
    float _attackPeriod;
    int _maxPhantomCount;

    protected override void Begin()
    {
        OnNormalHit(LeavePhantom);
        AtEnd(() =>
        {
            KeepNewest(0);
            Pool.Return(_duplicate.Now);
        });
    }

    protected override void RecalculateStats()
    {
        _attackPeriod = ValueOf(BlessTag.Time);
        _maxPhantomCount = CountOf(BlessTag.Scale);
    }

    void LeavePhantom(IDamageable? target, DamageInfo hit)
    {
        Pool.Return(_duplicate.Now);
        // Room is made before the new phantom comes: with a maximum of 3, the newest 2 stay.
        KeepNewest(_maxPhantomCount - 1);
        if (Summon(hit.IncomingDirection, isDuplicate: false) is { } phantom)
            _phantoms.Add(phantom);
        _duplicate = SummonKarmaPerformance.ShouldSpawnDuplicate(Hero.AttributeSystem)
            ? Summon(hit.IncomingDirection, isDuplicate: true)
            : null;
        FlashIcon();
    }

    /// <summary>Removes the oldest phantoms until no more than that many are left.</summary>
    void KeepNewest(int count)
    {
        // Phantoms that are already gone must go first, or they would count towards the limit and
        // push out living ones.
        _phantoms.RemoveAll(static phantom => phantom.Now is null);
        for (; _phantoms.Count > count; _phantoms.RemoveAt(0))
            Pool.Return(_phantoms[0].Now);
    }

    SceneObject? Summon(Vector3 way, bool isDuplicate)
    {
        float strength = SummonKarmaPerformance.GetPerformanceMultiplier(Hero.AttributeSystem, isDuplicate);
        // The duplicate stands a little to the side, at a right angle to the hit: for the
        // direction (1, 0) it is moved by (0, 0.2).
        Vector2 place =
            Hero.Object.Position + (isDuplicate ? DuplicateSpawnOffset * new Vector2(-way.Y, way.X) : default);
        // This also keeps the division below from getting a zero.
        if (strength <= 0)
            return null;
        SceneObject phantom = Put(BlessEffectType.IllusionBracelet, place);
        // Strength changes the pace: a period of 2 seconds becomes 4 at strength 0.5, and 1 at
        // strength 2.
        phantom.Need<IllusionPhantom>().Initialize(Hero, attackData, way, _attackPeriod / strength);
        return phantom;
    }
}
