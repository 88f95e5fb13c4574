/// <summary>
/// Sends out a prism ahead of the hero each time a clock reaches the interval of the current grade,
/// provided that there are foes. Without foes the clock is kept ready instead of starting over, so
/// the next enemy is answered without a full wait. The summoner supplies a strength for each prism,
/// and Tune turns it into size and firing rate.
/// </summary>
public sealed class RainbowPrismBuff : BlessBuff
{
    public required AttackData summonAttackData;

    /// <summary>The attack that the prism sends out again and again.</summary>
    public required AttacksByGrade prismTickAttacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveRainbowPrismEffect(player, instance, this);

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        // Tune casts to this type without a test, so any other module would make the cast throw
        // during play.
        check.That(summonAttackData.behaviorModule is MovingAttackBehaviorModule, summonAttackData);
    }
}

/// <summary>From time to time a prism drifts ahead of the hero, and shoots at enemies near it.</summary>
public sealed class ActiveRainbowPrismEffect(Player player, BlessInstance instance, RainbowPrismBuff buff)
    : CompanionEffect(player, instance),
        IUpdatableBuff
{
    readonly Summoner _summoner = new(player, instance);
    BlessingClock _clock;
    float _spawnInterval;

    protected override void Begin()
    {
        OnRoomEnter(() => _clock.Restart());
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats() => _spawnInterval = ValueOf(BlessTag.Time);

    public void Update(float deltaTime)
    {
        if (!_clock.Tick(deltaTime, _spawnInterval))
            return;
        if (!HasFoes())
        {
            // Ready for the next enemy that appears.
            _clock.KeepReady(_spawnInterval);
            return;
        }
        _summoner.Bring(
            (strength, isDuplicate) =>
            {
                // The foes were tested before the first prism only. A duplicate comes later, when
                // they may be gone.
                if (isDuplicate && !HasFoes())
                    return;
                Use(buff.summonAttackData, prism => Tune(prism, strength), targets: Ahead);
                if (!isDuplicate)
                    FlashIcon();
            }
        );
    }

    void Tune(ModuleExecutor prism, float strength)
    {
        var moves = (MovingAttackBehaviorModule)buff.summonAttackData.behaviorModule!; // The buff checks this.
        prism.tickAttackDataOverride = buff.prismTickAttacks.For(Instance);
        // A stronger prism shoots more often: with a tickInterval of 0.5, strength 2 gives 0.25.
        // The strength must not be zero.
        prism.tickIntervalOverride = moves.tickInterval / strength;
        Scale(prism, strength);
    }
}
