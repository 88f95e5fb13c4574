/// <summary>The hero hits foes harder while they suffer from a condition.</summary>
public sealed class ChillingSupportPassive : ActingSupportPassive
{
    /// <summary>
    /// The value is a percentage: 20 adds 0.2 to the multiplier.
    /// </summary>
    public override ISupportPassiveRuntimeEffect Begin(Player owner, float value) =>
        new NivSupportPassiveEffect(owner, value / 100);
}

public sealed class NivSupportPassiveEffect : ISupportPassiveRuntimeEffect
{
    readonly AttributeSystem _stats;

    public NivSupportPassiveEffect(Player owner, float damageBonus)
    {
        _stats = owner.AttributeSystem;
        // Adds to the multiplier instead of setting it. The change is registered under this
        // effect, and CleanUp removes it by that same source.
        _stats.Tune(this, tuning => tuning.DebuffDamageMultiplier += damageBonus);
    }

    public void CleanUp() => _stats.RemoveAllModifiersFromSource(this);
}
