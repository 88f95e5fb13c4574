/// <summary>Base class for effects that raise a stat while the hero has no shield and little life left.</summary>
/// <param name="littleLife">How much counts as little life, as a fraction of the maximum.</param>
public abstract class LittleLifeEffect(
    Player player,
    BlessInstance instance,
    float littleLife,
    StatType stat,
    ModifierType type
) : BlessingEffect(player, instance)
{
    bool _isRaised;

    /// <summary>The bonus that the present grade gives.</summary>
    protected abstract float Bonus { get; }

    protected override void Begin()
    {
        OnLifeChanged(Check);
        OnShieldChanged(Check);
    }

    protected override void RecalculateStats()
    {
        if (_isRaised)
            SetStat(stat, type, Bonus);
        Check();
    }

    void Check()
    {
        HealthSystem health = Hero.HealthSystem;
        bool isDue = health.CurrentShield < 1 && health.HealthRatio <= littleLife;
        if (isDue == _isRaised)
            return;
        _isRaised = isDue;
        SetStat(stat, type, isDue ? Bonus : 0);
        if (isDue)
            FlashIcon();
    }
}
