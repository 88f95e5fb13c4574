/// <summary>The hero hits foes harder while they suffer from a condition.</summary>
public sealed class ChillingSupportPassive : ActingSupportPassive
{
    public override ISupportPassiveRuntimeEffect Begin(Player owner, float value) =>
        new NivSupportPassiveEffect(owner, value / 100);
}

public sealed class NivSupportPassiveEffect : ISupportPassiveRuntimeEffect
{
    readonly AttributeSystem _stats;
    readonly float _damageBonus;

    public NivSupportPassiveEffect(Player owner, float damageBonus)
    {
        _stats = owner.AttributeSystem;
        _damageBonus = damageBonus;
        _stats.DebuffDamageMultiplier += damageBonus;
    }

    public void CleanUp() => _stats.DebuffDamageMultiplier -= _damageBonus;
}
