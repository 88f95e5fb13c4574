/// <summary>
/// Keeps the critical damage bonus at karma level times power. It is set again when karma or the
/// blessing's stats change, and the icon flashes only for a new highest level.
/// </summary>
public sealed class FalseBloodBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveFalseBloodEffect(player, instance);
}

/// <summary>The more karma the hero has, the more damage his critical hits do.</summary>
public sealed class ActiveFalseBloodEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    float _currentPower;
    int _highestLevelTold;

    /// <summary>
    /// The cast drops fractions, so 2.9 points count as 2.
    /// </summary>
    static int Level => (int)KarmaManager.Instance.CurrentKarmaPoints;

    protected override void Begin()
    {
        // Karma the hero already has is no news and causes no flash.
        _highestLevelTold = Level;
        KarmaManager karma = KarmaManager.Instance;
        Listen(() => karma.OnKarmaChanged += Follow, () => karma.OnKarmaChanged -= Follow);
    }

    protected override void RecalculateStats()
    {
        _currentPower = ValueOf(BlessTag.Power);
        Apply();
    }

    void Follow(int level)
    {
        // Comes before the check, since the bonus must also shrink when karma falls. After 3,
        // going to 2 and back to 3 stays silent, and 4 flashes.
        Apply();
        if (level <= _highestLevelTold)
            return;
        _highestLevelTold = level;
        FlashIcon();
    }

    void Apply() => SetStat(StatType.CriticalDamage, ModifierType.Const, Level * _currentPower);
}
