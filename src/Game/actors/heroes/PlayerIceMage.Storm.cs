using Engine;

/// <summary>
/// The storm around the ice mage, with up to three stacks. Again and again it hurts all foes in it, and it makes them
/// slow.
/// </summary>
public sealed partial class PlayerIceMage
{
    const int MostStacks = 3,
        FrostbiteGrade = 2;
    const float ChargingIntervalFactor = 0.5f;

    // How many cells the storm reaches to each side of her. It is square.
    const int Reach = 1,
        ReachWhileCharging = 2;

    public required AttackData frostStormAttack,
        frostStormChargeAttack;
    public required FrostStormLayers storm;

    /// <summary>In seconds. Each stack that comes restores the whole time.</summary>
    public float frostStormDuration = 5,
        frostStormTickInterval = 1,
        breakthrough5LongerStorm = 2;
    public int maxFrostStormStacks = MostStacks;

    /// <summary>How much more damage she does to frostbitten foes, as a part of it.</summary>
    public float breakthrough1FrostbiteDamage = 0.1f;

    readonly object _frostbiteSource = new();
    readonly List<Ref<Enemy>> _frostbitten = [];
    float _secondsLeft,
        _ticks;

    StackCounter Stacks => field ??= new(this);

    float StormSeconds => frostStormDuration + (BreakthroughLevel >= 5 ? breakthrough5LongerStorm : 0);
    bool IsWide => IsChargingActiveSkill && BreakthroughLevel >= 1;

    protected override void Update()
    {
        base.Update();
        if (Stacks.Count == 0)
            return;
        if (IsDie)
            EndStorm();
        else if (!GameManager.Instance.InGamePlayPauseCheck())
            Rage();
    }

    protected override void Disabled()
    {
        EndStorm();
        base.Disabled();
    }

    void FeedStorm()
    {
        if (IsDie)
            return;
        Stacks.Gain(maxFrostStormStacks);
        _secondsLeft = StormSeconds;
        storm.Show(Stacks.Count, IsWide);
    }

    void EndStorm()
    {
        Stacks.Clear();
        _ticks = 0;
        Blows.Forget();
        foreach (Ref<Enemy> foe in _frostbitten)
            Thaw(foe.Now);
        _frostbitten.Clear();
        // When the hero goes with her scene, the storm has gone before her.
        if (storm.IsAlive)
            storm.Show(0, false);
    }

    void Rage()
    {
        bool isWide = IsWide;
        storm.Show(Stacks.Count, isWide);
        Freeze(isWide ? ReachWhileCharging : Reach);
        if (IsChargingActiveSkill)
            _ticks += Clock.Delta / (frostStormTickInterval * ChargingIntervalFactor);
        else
        {
            _ticks += Math.Min(Clock.Delta, _secondsLeft) / frostStormTickInterval;
            _secondsLeft -= Clock.Delta;
        }
        while (_ticks + Clock.Slack >= 1)
        {
            _ticks--;
            AttackSystem.GenerateAttack(
                isWide ? frostStormChargeAttack : frostStormAttack,
                this,
                Stacks.Count > 1 ? new(this, BonusType.PercentDamage, Stacks.Count - 1) : null
            );
        }
        if (_secondsLeft <= 0)
            EndStorm();
    }

    /// <summary>A foe who stands in the storm is frostbitten until he leaves.</summary>
    void Freeze(int reach)
    {
        var inside = new CellSquare(ThisGrid, reach);
        foreach (Grid cell in inside)
            if (cell.GridEntity is Enemy { IsDie: false } foe)
                GiveFrostbite(foe);
        for (int i = _frostbitten.Count - 1; i >= 0; i--)
        {
            if (_frostbitten[i].Now is { IsDie: false } foe && inside.Holds(foe))
                continue;
            Thaw(_frostbitten[i].Now);
            _frostbitten.RemoveAt(i);
        }
    }

    void GiveFrostbite(Enemy foe)
    {
        bool isNew = !_frostbitten.Contains(foe);
        if (isNew)
            _frostbitten.Add(foe);
        if (isNew || !foe.ConditionHandler.HasStatus(StatusType.Frostbite))
            foe.ConditionHandler.AddEffectUntilRemoved(StatusType.Frostbite, FrostbiteGrade, this, _frostbiteSource);
    }

    void Thaw(Enemy? foe) => foe?.ConditionHandler.RemoveEffectsByOwner(_frostbiteSource);
}
