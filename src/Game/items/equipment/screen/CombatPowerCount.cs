using Engine;

/// <summary>Shows the power of the hero in play. The number runs up or down to each new value.</summary>
public sealed class CombatPowerCount : Component
{
    public required Text combatPowerText;
    public float combatPowerTweenDuration = 0.5f;

    /// <summary>Null until the first value, which doesn't run up.</summary>
    int? _displayedCombatPower;
    int _target;
    Tween? _count;

    protected override void Enabled()
    {
        EventManager.Instance.OnStatsRecalculated += Follow;
        Follow();
    }

    protected override void Disabled()
    {
        EventManager.Instance.OnStatsRecalculated -= Follow;
        _count?.Kill();
        _displayedCombatPower = null;
    }

    void Follow()
    {
        CombatPowerSnapshots.TryRoundActiveCombatPower(out int target);
        if (_displayedCombatPower is not null && target == _target)
            return;
        _target = target;
        _count?.Kill();
        if (_displayedCombatPower is not { } from || combatPowerTweenDuration <= 0)
        {
            Show(target);
            return;
        }
        _count = Game
            .Tweens.Run(this, combatPowerTweenDuration, part =>
                Show((int)Math.Round(from + ((double)target - from) * part))
            )
            .With(Ease.Linear);
    }

    void Show(int power)
    {
        _displayedCombatPower = power;
        combatPowerText.Value = CombatPowerDisplayFormat.Format(power);
    }
}
