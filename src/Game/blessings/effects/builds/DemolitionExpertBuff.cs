/// <summary>
/// Counts broken walls in a counter bound to the blessing instance and turns the count into
/// critical damage. Begin restores the saved count before it listens for more walls, and
/// RecalculateStats applies it with the current value per wall.
/// </summary>
public sealed class DemolitionExpertBuff : GatheringBuff
{
    public required float mostPercent;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveDemolitionExpertEffect(player, instance, this);
}

/// <summary>Each wall that breaks raises the damage of critical hits, for the whole run.</summary>
public sealed class ActiveDemolitionExpertEffect(Player player, BlessInstance instance, DemolitionExpertBuff buff)
    : GatheringEffect<DemolitionExpertBuff>(player, instance, buff)
{
    const int MostSaved = 99_999;
    readonly StackCounter _brokenWalls = new(player, instance);
    float _critDamagePerWallPercent;

    protected override void Begin()
    {
        _brokenWalls.Restore(MostSaved);
        EventManager events = EventManager.Instance;
        Listen(() => events.OnWallBroken += Count, () => events.OnWallBroken -= Count);
    }

    protected override void RecalculateStats()
    {
        _critDamagePerWallPercent = ValueOf(BlessTag.Power);
        Apply();
    }

    void Count()
    {
        if (!_brokenWalls.Gain(MostSaved))
            return;
        Apply();
        TellGain(_brokenWalls.Count);
    }

    /// <summary>
    /// The limit is on the bonus, not on the count: at 2 percent per wall, 30 walls and a limit of
    /// 50, the result is 0.5, yet further walls are still counted.
    /// </summary>
    void Apply() =>
        SetStat(
            StatType.CriticalDamage,
            ModifierType.Const,
            Math.Min(_critDamagePerWallPercent * _brokenWalls.Count, Buff.mostPercent) / 100
        );
}
