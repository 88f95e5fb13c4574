public sealed class RainbowPrismBuff : BlessBuff
{
    public required AttackData summonAttackData;

    /// <summary>What it sends out, again and again.</summary>
    public required AttacksByGrade prismTickAttacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveRainbowPrismEffect(player, instance, this);
}

/// <summary>Every so often a prism drifts ahead of the hero and breaks the light over those who are near.</summary>
public sealed class ActiveRainbowPrismEffect(Player player, BlessInstance instance, RainbowPrismBuff buff)
    : CompanionEffect(player, instance),
        IUpdatableBuff
{
    const float ShortestTick = 0.01f,
        UsualTick = 1;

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
            // Whoever comes then is welcomed at once.
            _clock.KeepReady(_spawnInterval);
            return;
        }
        _summoner.Bring(
            (strength, isDuplicate) =>
            {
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
        float usual = buff.summonAttackData.behaviorModule is MovingAttackBehaviorModule { tickInterval: var interval }
            ? interval
            : UsualTick;
        prism.tickAttackDataOverride = buff.prismTickAttacks.For(Instance);
        prism.tickIntervalOverride = MathF.Max(ShortestTick, usual / strength);
        Scale(prism, strength);
    }
}
