/*
 * Marks enemies with normal hits and the cracks that these open, then strikes marked ones with
 * lightning as the skill charges. The dictionary _marked links each enemy to its visual and is
 * shared by all steps: MarkOnce fills it, StrikeMarked picks from it, and Unmark takes out an
 * entry together with its visual. Marks go when their enemy dies, and all of them are cleared on
 * entering or leaving a room and at the end.
 */
using System.Numerics;
using Engine;

public sealed class VoidGreatswordBuff : BlessBuff
{
    public required float lightningDamageRate;
    public required AttackData crackAttackData,
        thunderAttackData;
    public required Template erosionMarkPrefab,
        thunderPrefab;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveVoidGreatswordEffect(player, instance, this);
}

/// <summary>
/// A normal hit may tear the floor open, which marks the enemies there. While the hero charges his skill, lightning
/// strikes marked enemies.
/// </summary>
public sealed class ActiveVoidGreatswordEffect(Player player, BlessInstance instance, VoidGreatswordBuff buff)
    : BlessingEffect(player, instance)
{
    /// <summary>
    /// Holds references on both sides, since an enemy or a visual may be gone before its entry is
    /// removed.
    /// </summary>
    readonly Dictionary<Ref<Enemy>, Ref<SceneObject>> _marked = [];
    float _crackChance,
        _stages;

    protected override void Begin()
    {
        OnNormalHit(MaybeCrack);
        OnHit(
            (target, hit) =>
            {
                // Spreads the mark to whatever enemies the crack hits, told apart from other hits
                // by the attack data.
                if (hit.AttackData == buff.crackAttackData && target is { Faction: Faction.Enemy })
                    MarkOnce(EnemyOf(target));
            }
        );
        // Passed as a function, so that the value of a new grade can be read after this call.
        OnChargeSteps(() => _stages, StrikeMarked);
        OnEnemyDied(enemy => Unmark(enemy));
        OnRoomEnter(ClearMarks, alsoResumed: true);
        OnRoomExit(ClearMarks);
        AtEnd(ClearMarks);
    }

    protected override void RecalculateStats()
    {
        _crackChance = ValueOf(BlessTag.Chance);
        _stages = StagesOf(BlessTag.Time);
    }

    void MaybeCrack(IDamageable? target, DamageInfo hit)
    {
        if (target is not { Faction: Faction.Enemy, IsHittable: true } || !RollsUpTo(_crackChance))
            return;
        // The struck enemy is marked directly, whether or not the crack hits it. If it does,
        // MarkOnce finds the entry and changes nothing.
        MarkOnce(EnemyOf(target));
        Hero.AttackSystem.GenerateAttack(
            buff.crackAttackData,
            Hero,
            targetingResult: new([CellOf(target.Object.Need<GridEntity>())])
        );
        FlashIcon();
    }

    void MarkOnce(Enemy? enemy)
    {
        // A second mark would overwrite the first entry, and the older visual could no longer be
        // returned to the pool.
        if (enemy is not null && !_marked.ContainsKey(enemy))
            _marked[enemy] = Mark(enemy, Pool.Get(buff.erosionMarkPrefab, enemy.Object.Position));
    }

    void Unmark(Ref<Enemy> enemy)
    {
        if (_marked.Remove(enemy, out Ref<SceneObject> seen))
            Pool.Return(seen.Now);
    }

    void ClearMarks()
    {
        // Goes through a copy of the keys, because Unmark removes entries from the dictionary
        // meanwhile.
        foreach (Ref<Enemy> enemy in _marked.Keys.ToArray())
            Unmark(enemy);
    }

    /// <summary>Lightning strikes one of the marked enemies. It keeps its mark, so it can be struck again.</summary>
    void StrikeMarked()
    {
        // Enemies that are gone or no longer foes are passed over here, but their entries stay
        // until Unmark. Picking from an empty array is ruled out by the next test.
        Enemy[] marked = [.. _marked.Keys.Select(enemy => enemy.Now).OfType<Enemy>().Where(CombatTargets.IsFoe)];
        if (marked.Length == 0)
            return;
        Vector3 place = CellOf(Game.Of<IChance>().Pick(marked));
        Pool.Get(buff.thunderPrefab, new(place.X, place.Y));
        // The attack is aimed at the cell and not at the enemy, with its damage replaced by the
        // blessing's own rate.
        Hero.AttackSystem.GenerateAttack(
            buff.thunderAttackData,
            Hero,
            ReplaceDamage(buff.thunderAttackData, buff.lightningDamageRate),
            new([place])
        );
        FlashIcon();
    }
}
