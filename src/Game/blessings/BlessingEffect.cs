using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The ground on which effects stand. What they listen to, add to attacks and change in stats goes with them, and once they have
/// ended they start nothing more.
/// </summary>
public abstract class BlessingEffect : IActiveBuffEffect
{
    readonly List<Action> _endings = [];
    bool _hasEnded;

    protected BlessingEffect(Player player, BlessInstance instance)
    {
        (Hero, Instance) = (player, instance);
        Begin();
        RecalculateStats();
        Listen(() => instance.OnGradeUpgraded += RecalculateStats, () => instance.OnGradeUpgraded -= RecalculateStats);
    }

    protected Player Hero { get; }
    protected BlessInstance Instance { get; }

    public void CleanUp()
    {
        if (_hasEnded) return;
        _hasEnded = true;
        foreach (Action end in _endings) end();
        SetStat(StatType.Attack, ModifierType.Percent, 0);
    }

    /// <summary>Once, before its values are read.</summary>
    protected abstract void Begin();

    /// <summary>Reads its values anew: its tags or grades have changed.</summary>
    protected abstract void RecalculateStats();

    protected void Listen(Action begin, Action end)
    {
        begin();
        _endings.Add(end);
    }

    protected void OnNormalHit(Action<IDamageable?, DamageInfo> then)
    {
        if (Hero.AttackSystem is { } attacks) Listen(() => attacks.onNormalAttackHit += then, () => attacks.onNormalAttackHit -= then);
    }

    /// <summary>The value of the tag's grade. Where the record has none, the old one stays.</summary>
    protected void Keep(BlessTag tag, ref float value) => value = ConditionOf(tag)?.ValueAt(Instance.GetGradeForTag(tag)) ?? value;

    /// <summary>The attack grows with the power of the blessing. It stays registered at the end, since another copy may still use it.</summary>
    protected void AddDamage(AttackData attack)
    {
        if (Hero.AttackSystem is not { } attacks) return;
        attacks.RegisterAttack(AttackType.Event, attack);
        Refresh();
        Listen(() => Instance.OnGradeUpgraded += Refresh, () => Instance.OnGradeUpgraded -= Refresh);
        _endings.Add(() => attacks.UnregisterModifiersBySource(attack, this));

        void Refresh()
        {
            float added = ConditionOf(BlessTag.Power)?.GetAdditiveDamageRateForBlessingGrade(Instance.GetGradeForTag(BlessTag.Power)) ?? 0;
            attacks.UnregisterModifiersBySource(attack, this);
            attacks.RegisterAttackModifier(attack, new(this, BonusType.PercentDamage, ConditionData.ToPercentDamageModifierForAdditiveDamageRate(attack.damageRate, added)));
        }
    }

    /// <summary>In place of what it gave before; 0 for nothing.</summary>
    protected void SetStat(StatType stat, ModifierType type, float value)
    {
        if (Hero.AttributeSystem is not { } stats) return;
        stats.RemoveAllModifiersFromSource(this);
        if (value != 0) stats.AddModifier(stat, new(value, type, this, StatModifierLayer.Run));
        stats.ForceRecalculate();
    }

    protected static bool Rolls(float chance) => Game.Of<IChance>().NextDouble() < chance;

    /// <summary>For what a hit sets off, so that the hit is over first.</summary>
    protected void NextStep(Action then)
    {
        if (Hero is { IsAlive: true, IsActive: true }) Hero.Run(Co_Then());

        IEnumerator Co_Then()
        {
            yield return null;
            if (!_hasEnded) then();
        }
    }

    /// <summary>The hero's attack on that place.</summary>
    protected void Strike(AttackData attack, Vector3 place, SfxId sound)
    {
        Hero.AttackSystem?.GenerateAttack(attack, Hero, targetingResult: new([place]));
        Sfx.PlayAt(sound, Hero.Object.Position);
        FlashIcon();
    }

    protected void FlashIcon() => EventManager.Instance?.BroadcastBlessingEffect(Instance.BaseData.itemIcon);

    ConditionData? ConditionOf(BlessTag tag)
    {
        foreach (ConditionData condition in Instance.BaseData.buffEffect.possibleConditions)
            if (condition.possibleTag == tag) return condition;
        return null;
    }
}
