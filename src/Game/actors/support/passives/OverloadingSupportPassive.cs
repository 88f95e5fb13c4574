/*
 * Raises the owner's attack for a while after an enemy dies and shows a scene object meanwhile.
 * Each death moves a shared end time, and a single routine holds the bonus until the clock passes
 * it.
 */
using System.Collections;
using Engine;

/// <summary>After each kill the hero is overloaded for some seconds, and strikes harder.</summary>
public sealed class OverloadingSupportPassive : ActingSupportPassive
{
    public required float attackBonus;
    public required Template seenOverload;

    /// <summary>
    /// Here the value is a duration in seconds, not a percentage, so it isn't divided.
    /// </summary>
    public override ISupportPassiveRuntimeEffect Begin(Player owner, float value) =>
        new E100SupportPassiveEffect(owner, value, this);
}

public sealed class E100SupportPassiveEffect : ISupportPassiveRuntimeEffect
{
    readonly Player _owner;
    readonly float _duration,
        _attackBonus;
    readonly SceneObject _seen;
    Routine? _overload;
    double _ends;

    public E100SupportPassiveEffect(Player owner, float duration, OverloadingSupportPassive passive)
    {
        _owner = owner;
        _duration = duration;
        _attackBonus = passive.attackBonus;
        _seen = passive.seenOverload.Copy(owner.Object, default);
        _seen.IsOn = false;
        EventManager.Instance.OnEnemyDied += Overload;
    }

    public void CleanUp()
    {
        // Listening ends first, so that no further death can start a routine. That routine
        // switches the scene object, so it is stopped before the object is destroyed.
        EventManager.Instance.OnEnemyDied -= Overload;
        _overload?.Stop();
        _seen.Destroy();
    }

    /// <summary>A further kill makes the overload longer, not stronger.</summary>
    void Overload(Enemy fallen)
    {
        if (_owner is not { IsDie: false, IsActive: true })
            return;
        // A running routine reads this anew at each step. With 5 seconds, kills at 10 and 13 end
        // the overload at 18, not 20.
        _ends = _owner.Clock.Time + _duration;
        // True if there was no routine yet or the last one has ended; otherwise a second one would
        // add the bonus twice.
        if (_overload is not { HasEnded: false })
            _overload = _owner.Run(Co_Overload());
    }

    IEnumerator Co_Overload()
    {
        _owner.AttributeSystem.AddModifier(
            StatType.Attack,
            new(_attackBonus, ModifierType.Percent, this, StatModifierLayer.Run)
        );
        _seen.IsOn = true;
        try
        {
            while (!_owner.Clock.IsOver(_ends))
                yield return null;
        }
        finally
        {
            _owner.AttributeSystem.RemoveAllModifiersFromSource(this);
            _seen.IsOn = false;
        }
    }
}
